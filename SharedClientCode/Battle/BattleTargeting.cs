/*
 * Turns a targeting rule into monsters on the field. Rules that leave no choice are settled by
 * ResolveTargets, which takes whole teams or draws or ranks candidates per side; the others start
 * from PossibleTargets, which the computer's choice narrows and orders by its conditions,
 * protectors and damage. Both routes try the whole-team flags first and gather field monsters
 * through IsTargetable, so the condition and self-exclusion are applied there. The object holds
 * only the rule: battle state comes in as an argument, and the random steps use the battle's own
 * generator, so their order affects later results.
 */
using System.Runtime.InteropServices;
using Duskmere;

namespace Brindle.Battle;

/// <summary>The possible targets of an ability or a triggered buff, and how they are chosen.</summary>
public sealed class BattleTargeting : Model
{
    public int FriendlyTargets { get; set; }
    public int EnemyTargets { get; set; }
    /// <summary>
    /// Tested before the enemy and friendly flags. Once any of the three is set, the counts, Self,
    /// the random flags and the ranker no longer influence which monsters are gathered.
    /// </summary>
    public bool TargetAll { get; set; }
    public bool TargetAllFriendly { get; set; }
    public bool TargetAllEnemy { get; set; }
    public bool ExcludeSelf { get; set; }
    /// <summary>
    /// Random selection takes precedence over MonsterRanker when both are set for a side.
    /// </summary>
    public bool FriendlyRandom { get; set; }
    public bool EnemyRandom { get; set; }
    /// <summary>
    /// Adds the user in addition to the counted targets, but has no effect beside a whole-team
    /// flag.
    /// </summary>
    public bool Self { get; set; }

    /// <summary>Chooses targets that are neither random nor picked by the player.</summary>
    public MonsterRanker MonsterRanker { get; set; }

    public bool RankDescending { get; set; }

    /// <summary>A monster condition that every target must meet.</summary>
    public string? TargetingCondition { get; set; }

    /// <summary>Descriptions of the skill don't show its targeting.</summary>
    public bool HideTargeting { get; set; }

    /// <summary>The player, or the computer, must choose the targets.</summary>
    public bool ShowTargeting
    {
        get
        {
            // A side is settled when it asks for nobody, draws at random or takes everyone. With
            // EnemyTargets 2, FriendlyTargets 0 and no flags or ranker, the friendly side is
            // settled and the enemy side is not, so a choice is needed. A ranker settles both
            // sides at once.
            var friendlySettled = FriendlyTargets < 1 || FriendlyRandom || TargetAllFriendly;
            var enemySettled = EnemyTargets < 1 || EnemyRandom || TargetAllEnemy;
            return !TargetAll && !(friendlySettled && enemySettled) && MonsterRanker == MonsterRanker.None;
        }
    }

    /// <summary>The targets of a rule that leaves no choice. Friends draw before enemies.</summary>
    public List<BattleMonsterInstance> ResolveTargets(BattleMonsterInstance user, Battle battle)
    {
        var targets = new List<BattleMonsterInstance>(BattleTeam.ACTIVE_TEAM_SIZE);
        // A whole-team rule ends here even if nobody was targetable, so an empty list is a valid
        // result.
        if (AddWholeTeams(targets, user, battle))
        {
            return targets;
        }

        if (Self && IsTargetable(user, user, battle))
        {
            targets.Add(user);
        }

        if (FriendlyTargets > 0)
        {
            AddChosen(targets, battle.TeamForMonster(user), user, battle, FriendlyRandom, FriendlyTargets, "friendly");
        }

        if (EnemyTargets > 0)
        {
            AddChosen(targets, battle.EnemyTeamForMonster(user), user, battle, EnemyRandom, EnemyTargets, "enemy");
        }

        if (ExcludeSelf)
        {
            targets.Remove(user);
        }

        return targets;
    }

    /// <summary>Everyone the player may choose from.</summary>
    public List<BattleMonsterInstance> PossibleTargets(BattleMonsterInstance user, Battle battle)
    {
        var targets = new List<BattleMonsterInstance>(BattleTeam.ACTIVE_TEAM_SIZE);
        if (AddWholeTeams(targets, user, battle))
        {
            return targets;
        }

        if (Self)
        {
            // The user goes in directly, without passing through IsTargetable.
            targets.Add(user);
        }

        if (FriendlyTargets > 0)
        {
            AddTargetable(targets, battle.TeamForMonster(user), user, battle);
        }

        if (EnemyTargets > 0)
        {
            AddTargetable(targets, battle.EnemyTeamForMonster(user), user, battle);
        }

        // AddTargetable already leaves the user out under ExcludeSelf, so this takes back the
        // direct add made for Self.
        if (ExcludeSelf)
        {
            targets.Remove(user);
        }

        return targets;
    }

    /// <summary>
    /// Draws up to the asked number from each side, friends first, and returns monster ids. Only
    /// the two counts decide which sides take part; the random flags and whole-team flags are not
    /// consulted.
    /// </summary>
    public List<int> AssignRandomTargets(BattleMonsterInstance user, Battle battle)
    {
        var ids = new List<int>();
        if (FriendlyTargets > 0)
        {
            AddRandomIds(ids, battle.TeamForMonster(user), FriendlyTargets);
        }

        if (EnemyTargets > 0)
        {
            AddRandomIds(ids, battle.EnemyTeamForMonster(user), EnemyTargets);
        }

        return ids;

        void AddRandomIds(List<int> ids, BattleTeam team, int count)
        {
            var candidates = new List<BattleMonsterInstance>(BattleTeam.ACTIVE_TEAM_SIZE);
            AddTargetable(candidates, team, user, battle);
            battle.Random.OrderByDraw(candidates);
            for (var i = 0; i < Math.Min(count, candidates.Count); i++)
            {
                ids.Add(candidates[i].Id);
            }
        }
    }

    /// <summary>
    /// The computer's choice: protectors first, then those its damage hurts most, then any possible target. Empty when there
    /// is no good target; <paramref name="usable"/> is true if the ability could be used all the same.
    /// </summary>
    public List<int> AssignTargetsForAI(
        BattleMonsterInstance user,
        Battle battle,
        List<AbilityComponent> components,
        AbilityAI? ai,
        List<BattleMonsterInstance> protectors,
        bool redirectable,
        out bool usable)
    {
        var possible = PossibleTargets(user, battle);
        // A rule that needs no choice counts as usable whatever is on the field. From here on an
        // empty result with usable true means that the computer finds no good target, not that the
        // ability is blocked.
        usable = !ShowTargeting || HasEnoughTargets(possible, user, battle);
        if (!usable)
        {
            return [];
        }

        if (EnemyRandom && redirectable && protectors.Count > 0)
        {
            // A redirected random hit can only land on protectors, so the checks below judge those
            // alone. If no protector is a possible target, the list becomes empty and the next
            // check gives up, as 0 equals 0.
            possible = ThoseIn(protectors, possible);
        }

        // The computer can't steer a random draw, so it gives up only when every candidate is bad;
        // one acceptable candidate is enough to go on.
        if ((EnemyRandom || FriendlyRandom) && CountMeeting(ai?.BadTargetConditions, possible, battle) == possible.Count)
        {
            return [];
        }

        var chosen = ThoseWho(meet: true, ai?.GoodTargetConditions, possible, battle);
        // Without good-target conditions, or when nobody meets them, every possible target stays
        // in the running. Here chosen is the same list as possible until the bad-target filter
        // builds a new one.
        if (chosen.Count == 0)
        {
            chosen = possible;
        }

        List<BattleMonsterInstance>? possibleProtectors = null;
        if (EnemyTargets >= 1 && redirectable && protectors.Count > 0)
        {
            possibleProtectors = ThoseIn(protectors, possible);
            // Protectors take the first places in the final list, so if enough of the preferred
            // ones are bad to fill all enemy places, the ability isn't worth using. With
            // EnemyTargets 1, a single bad protector among chosen is enough.
            if (CountMeeting(ai?.BadTargetConditions, ThoseIn(chosen, possibleProtectors), battle) >= EnemyTargets)
            {
                return [];
            }
        }

        // This makes a separate list, so shuffling and sorting it leaves possible untouched. The
        // shuffle must come before the sort, or it would destroy the damage order.
        chosen = ThoseWho(meet: false, ai?.BadTargetConditions, chosen, battle);
        chosen.ShuffleBattleList(battle.Random);
        SortByDamage(chosen, components, user, battle);
        if (chosen.Count == 0)
        {
            return [];
        }

        if (!ShowTargeting)
        {
            // These ids are not cut to the target count, since the rule itself settles who is hit.
            return chosen.ConvertAll(static monster => monster.Id);
        }

        possibleProtectors?.ShuffleBattleList(battle.Random);
        possible.ShuffleBattleList(battle.Random);
        // Earlier groups win places and repeated ids are skipped. With EnemyTargets 2, protector
        // 7, chosen 4, 7, 9 and possible 4, 5, 7, 9, the ids start 7, 4, 9, 5 and are cut to 7, 4.
        // The last group can bring in bad targets, but only to fill places left over.
        var ids = new List<int>(possible.Count);
        AddNewIds(ids, possibleProtectors);
        AddNewIds(ids, chosen);
        AddNewIds(ids, possible);
        // The enemy count decides when it is at least 1, otherwise the friendly count. The minimum
        // keeps RemoveRange valid when there are fewer ids than places.
        var count = Math.Min(ids.Count, EnemyTargets < 1 ? FriendlyTargets : EnemyTargets);
        ids.RemoveRange(count, ids.Count - count);
        return ids;
    }

    /// <summary>
    /// The null test comes first because the condition needs a monster. Without a
    /// TargetingCondition, everyone passes that part.
    /// </summary>
    public bool IsTargetable(BattleMonsterInstance? monster, BattleMonsterInstance user, Battle battle)
    {
        return monster != null
            && (TargetingCondition == null || battle.GetMonsterCondition(TargetingCondition).IsConditionMet(monster, battle))
            && !(ExcludeSelf && monster == user);
    }

    /// <summary>
    /// Reorders the list in place and leaves it as it is when there is no ranker. Ranking by rarity
    /// requires each monster to have its Mi and Monster set, or it throws.
    /// </summary>
    public void RankTargets(Battle battle, List<BattleMonsterInstance> monsters)
    {
        if (MonsterRanker == MonsterRanker.None)
        {
            return;
        }

        Span<long> ranks = stackalloc long[monsters.Count];
        for (var i = 0; i < monsters.Count; i++)
        {
            var rank = MonsterRanker switch
            {
                MonsterRanker.CurrentTU => battle.TuForMonster(monsters[i]),
                MonsterRanker.CurrentHP => monsters[i].Hp,
                MonsterRanker.Rarity => (long)monsters[i].Mi!.Monster!.Rarity,
                _ => 0,
            };
            // Negating the key reverses the order: ranks 3 and 7 become -3 and -7, which puts the
            // 7 first.
            ranks[i] = RankDescending ? -rank : rank;
        }

        BattleOrder.SortByKeys(monsters, ranks);
    }

    /// <summary>Returns the monsters that are in both lists, in the order of the second one.</summary>
    private static List<BattleMonsterInstance> ThoseIn(List<BattleMonsterInstance> some, List<BattleMonsterInstance> monsters)
    {
        var found = new List<BattleMonsterInstance>(monsters.Count);
        foreach (var monster in monsters)
        {
            if (some.Contains(monster))
            {
                found.Add(monster);
            }
        }

        return found;
    }

    /// <param name="meet">True for monsters that meet any of the conditions, false for those that meet none.</param>
    private static List<BattleMonsterInstance> ThoseWho(bool meet, List<string>? conditions, List<BattleMonsterInstance> monsters, Battle battle)
    {
        var found = new List<BattleMonsterInstance>(monsters.Count);
        foreach (var monster in monsters)
        {
            if (MeetsAny(conditions, monster, battle) == meet)
            {
                found.Add(monster);
            }
        }

        return found;
    }

    /// <summary>
    /// A monster counts once, however many of the conditions it meets.
    /// </summary>
    private static int CountMeeting(List<string>? conditions, List<BattleMonsterInstance> monsters, Battle battle)
    {
        var count = 0;
        foreach (var monster in monsters)
        {
            count += MeetsAny(conditions, monster, battle) ? 1 : 0;
        }

        return count;
    }

    private static bool MeetsAny(List<string>? conditions, BattleMonsterInstance monster, Battle battle)
    {
        // AsSpan turns a null list into an empty span, so missing conditions are met by nobody.
        // That is why a null AI finds no good targets and no bad ones.
        foreach (var condition in CollectionsMarshal.AsSpan(conditions))
        {
            if (battle.GetMonsterCondition(condition).IsConditionMet(monster, battle))
            {
                return true;
            }
        }

        return false;
    }

    private static void AddNewIds(List<int> ids, List<BattleMonsterInstance>? monsters)
    {
        foreach (var monster in CollectionsMarshal.AsSpan(monsters))
        {
            if (!ids.Contains(monster.Id))
            {
                ids.Add(monster.Id);
            }
        }
    }

    /// <summary>
    /// Orders by the summed scalars of the damage components, highest first. Other components add
    /// nothing, so an ability without damage gives all monsters equal keys.
    /// </summary>
    private static void SortByDamage(
        List<BattleMonsterInstance> monsters, List<AbilityComponent> components, BattleMonsterInstance user, Battle battle)
    {
        Span<float> scalars = stackalloc float[monsters.Count];
        for (var i = 0; i < monsters.Count; i++)
        {
            foreach (var component in components)
            {
                if (component is DamageAbilityComponent damage)
                {
                    scalars[i] += damage.TotalScalorOnTarget(battle, user, monsters[i]);
                }
            }

            // The sort puts low keys first, so totals of 1.5 and 2.5 become -1.5 and -2.5 and the
            // second monster leads.
            scalars[i] = -scalars[i];
        }

        BattleOrder.SortByKeys(monsters, scalars);
    }

    /// <summary>Fewer targets than asked for are enough when the whole team can be targeted.</summary>
    private bool HasEnoughTargets(List<BattleMonsterInstance> possible, BattleMonsterInstance user, Battle battle)
    {
        // With EnemyTargets 3 and two enemies on the field, two possible targets are enough; if
        // the condition rules one of them out, one is too few. A side that asks for nobody passes.
        return (EnemyTargets <= 0 || possible.Count >= EnemyTargets || possible.Count >= battle.EnemyTeamForMonster(user).Field.Count)
            && (FriendlyTargets <= 0 || possible.Count >= FriendlyTargets || possible.Count >= battle.TeamForMonster(user).Field.Count);
    }

    /// <summary>
    /// Only one branch runs, so with both the enemy and friendly flags set just the enemies are
    /// added. The result tells the caller that the rule was a whole-team one, not that anyone was
    /// found.
    /// </summary>
    private bool AddWholeTeams(List<BattleMonsterInstance> targets, BattleMonsterInstance user, Battle battle)
    {
        if (TargetAll)
        {
            foreach (var team in battle.GetTeams())
            {
                AddTargetable(targets, team, user, battle);
            }
        }
        else if (TargetAllEnemy)
        {
            AddTargetable(targets, battle.EnemyTeamForMonster(user), user, battle);
        }
        else if (TargetAllFriendly)
        {
            AddTargetable(targets, battle.TeamForMonster(user), user, battle);
        }

        return TargetAll || TargetAllEnemy || TargetAllFriendly;
    }

    /// <summary>
    /// Appends in slot order and keeps what the list already holds, which lets callers gather
    /// several teams into one list.
    /// </summary>
    private void AddTargetable(List<BattleMonsterInstance> targets, BattleTeam team, BattleMonsterInstance user, Battle battle)
    {
        foreach (var monster in team.Field)
        {
            if (IsTargetable(monster, user, battle))
            {
                targets.Add(monster);
            }
        }
    }

    private void AddChosen(
        List<BattleMonsterInstance> targets,
        BattleTeam team,
        BattleMonsterInstance user,
        Battle battle,
        bool random,
        int count,
        string side)
    {
        // A side that needs a manual pick is logged and adds nothing, while the caller still
        // handles the other side.
        if (!random && MonsterRanker == MonsterRanker.None)
        {
            battle.LogError($"Tried to resolve targeting for {side} targets that requires manual picking");
            return;
        }

        // Candidates get their own list so that drawing or ranking one side can't reorder targets
        // already gathered.
        var candidates = new List<BattleMonsterInstance>(BattleTeam.ACTIVE_TEAM_SIZE);
        AddTargetable(candidates, team, user, battle);
        if (random)
        {
            battle.Random.OrderByDraw(candidates);
        }
        else
        {
            RankTargets(battle, candidates);
        }

        // When fewer candidates than asked for remain, all of them are taken.
        for (var i = 0; i < Math.Min(count, candidates.Count); i++)
        {
            targets.Add(candidates[i]);
        }
    }
}
