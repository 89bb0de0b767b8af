/*
 * Holds a monster's hit points, stats, spirit and buffs during a battle, and answers the engine's
 * questions by asking the buffs. Starting stats are set when the monster is created. The stats
 * that the battle reads are a second table, worked out from them and the buffs when
 * RecalculateCachedBattleStats runs before a step. Events go to all buffs, yes-or-no questions
 * stop at the first buff that decides, and amounts pass through all buffs in turn.
 */
using Duskmere;

namespace Brindle.Battle;

/// <summary>
/// One monster in one battle. How it behaves now depends on its buffs: it passes every question on to them, oldest first.
/// </summary>
public sealed class BattleMonsterInstance
{
    /// <summary>The stats that buffs can change, in the order in which they are computed.</summary>
    private static readonly BattleStats[] BuffedStats =
        [BattleStats.Atk, BattleStats.PAtk, BattleStats.PDef, BattleStats.MAtk, BattleStats.MDef, BattleStats.HP];

    /// <summary>Battles run on several threads at once, and an id names one monster in the whole process.</summary>
    private static int idCounter = -1;

    /// <summary>
    /// Stats without buffs. Each recalculation starts from these, so a buff that leaves takes its
    /// whole effect with it.
    /// </summary>
    private readonly BattleStatTable startingStats = new();
    private Dictionary<string, int>? abilityUsages;
    /// <summary>
    /// What the stat properties below read. It lags behind the buffs until the next
    /// RecalculateCachedBattleStats.
    /// </summary>
    private BattleStatTable cachedBattleStats = new();
    /// <summary>
    /// True from the start, so the first recalculation takes in the buffs that the monster got
    /// before it.
    /// </summary>
    private bool statsAreStale = true;
    /// <summary>
    /// Set when some buff's effect on stats depends on conditions, which can change without any
    /// buff coming or going; the stats are then computed at each request.
    /// </summary>
    private bool statsHangOnConditions;
    private PropertyBag properties;

    public BattleMonsterInstance(
        MonsterInstance mi,
        Battle battle,
        int playerRank,
        IBattleStatPresetProvider presetProvider,
        RelationshipBuffs? statBuffs,
        int warWins,
        float campusStatBonus,
        Dictionary<BattleStats, long>? battleStatsOverride,
        float finalBaseStatScalar)
    {
        // Increment returns the new value, so the first id is 0 and no two threads get the same
        // one.
        Id = Interlocked.Increment(ref idCounter);
        Mi = mi;
        Battle = battle;
        if (battleStatsOverride == null)
        {
            CalculateStartingStats(playerRank, presetProvider, statBuffs, warWins, campusStatBonus, finalBaseStatScalar);
        }
        else
        {
            TakeStats(battleStatsOverride, warWins);
        }

        Hp = MaxHp;
    }

    /// <summary>An empty copy for display; it draws no id.</summary>
    private BattleMonsterInstance()
    {
    }

    /// <summary>
    /// Handed to the buffs by NotifyDied, so it has to be set before that call; null reaches them
    /// as null.
    /// </summary>
    public BattleMonsterInstance? SourceOfDeath { get; set; }

    public MonsterInstance? Mi { get; private init; }

    /// <summary>Oldest first.</summary>
    public List<BuffInstance> Buffs { get; private init; } = [];

    public long Hp { get; set; }

    public Battle? Battle { get; }

    /// <summary>Time units spent on the field.</summary>
    public int TimeInBattle { get; set; }

    public int Kills { get; set; }

    public int Id { get; private init; }

    public int Spirit { get; set; }

    public bool Summoned { get; set; }

    /// <summary>
    /// These six follow the buffs; Strength to Intelligence below are not recomputed and keep their
    /// starting values.
    /// </summary>
    public long MaxHp => cachedBattleStats[BattleStats.HP];
    public long Atk => cachedBattleStats[BattleStats.Atk];
    public long PAtk => cachedBattleStats[BattleStats.PAtk];
    public long PDef => cachedBattleStats[BattleStats.PDef];
    public long MAtk => cachedBattleStats[BattleStats.MAtk];
    public long MDef => cachedBattleStats[BattleStats.MDef];
    public long Strength => cachedBattleStats[BattleStats.Strength];
    public long Vitality => cachedBattleStats[BattleStats.Vitality];
    public long WillPower => cachedBattleStats[BattleStats.WillPower];
    public long Intelligence => cachedBattleStats[BattleStats.Intelligence];

    public long Power => MaxHp + Atk + PAtk + PDef + MAtk + MDef;

    /// <summary>1 is full health.</summary>
    public float HpPercent => (float)Hp / (float)MaxHp;

    public Element Element => Mi!.Monster!.Element;

    /// <summary>Time units between entering the field and the first turn.</summary>
    public int EnterDelay
    {
        get
        {
            // Speed 250 gives 1000 - 250 = 750 and a delay of 75; from 1000 upwards the delay is
            // 0. Both the conversion and the division by 10 drop fractions, so 333 gives 66.
            var wait = 1000.0 - Mi!.Monster!.Speed / 1000.0 * 1000.0;
            return Math.Max(0, Truncation.ToInt32(wait)) / 10;
        }
    }

    /// <summary>
    /// The copy has no Battle and no starting stats, so it can show the stats it was given but not
    /// recompute them.
    /// </summary>
    public static BattleMonsterInstance FromData(BattleMonsterInstanceData data)
    {
        return new BattleMonsterInstance
        {
            Buffs = data.Buffs.ConvertAll(BuffInstance.FromData),
            Mi = data.Mi,
            Hp = data.Hp,
            TimeInBattle = data.TimeInBattle,
            Kills = data.Kills,
            Spirit = data.Spirit,
            Id = data.Id,
            cachedBattleStats = data.CachedBattleStats,
        };
    }

    /// <summary>The state as it is now. The stats are copied: a view may look at them much later.</summary>
    public BattleMonsterInstanceData ToData(Battle battle, IModelContainerProvider<MonsterConditions> monsterConditionsProvider)
    {
        return new BattleMonsterInstanceData
        {
            Mi = Mi!,
            Buffs = Buffs.ConvertAll(buff => buff.ToData(battle, this, monsterConditionsProvider)),
            Hp = Hp,
            TimeInBattle = TimeInBattle,
            Kills = Kills,
            Spirit = Spirit,
            Id = Id,
            CachedBattleStats = cachedBattleStats.Copy(),
        };
    }

    public void CalculateStartingStats(
        int playerRank,
        IBattleStatPresetProvider presetProvider,
        RelationshipBuffs? statBuffs,
        int warWins,
        float campusStatBonus,
        float finalBaseStatScalar)
    {
        foreach (var (stat, value) in Mi!.CalculateBattleStats(
            playerRank, presetProvider, statBuffs, warWins, campusStatBonus, finalBaseStatScalar))
        {
            startingStats[stat] = value;
        }

        // A copy, because ComputeBuffedStats writes into the cached table and would otherwise
        // overwrite the starting values.
        cachedBattleStats = startingStats.Copy();
        statsAreStale = true;
    }

    public long GetCachedStat(BattleStats stat)
    {
        return Enum.IsDefined(stat) ? cachedBattleStats[stat] : throw new NotImplementedException($"No battle stat {stat}");
    }

    /// <summary>Brings the stats up to date. Every step asks for it, so it computes only what may have changed.</summary>
    public void RecalculateCachedBattleStats()
    {
        if (statsAreStale || statsHangOnConditions)
        {
            ComputeBuffedStats();
        }

        // Only lowers: at 900 of 1000, a fall of the maximum to 800 leaves 800, and a later rise
        // back to 1000 does not heal. Runs even when nothing was computed.
        Hp = Math.Min(Hp, MaxHp);
    }

    public void ApplyBuff(Buff buff, Battle battle, List<BuffComponent> components, BattleMonsterInstance source)
    {
        if (Hp <= 0)
        {
            return;
        }

        foreach (var held in Buffs)
        {
            if (!held.AllowBuffApply(battle, buff, source))
            {
                return;
            }

            // A new buff replaces a held one with the same StackName; buffs without a name pile
            // up. The old one goes at the end of the step, since this loop walks the list, and
            // until then both are held.
            if (buff.StackName != null && buff.StackName == held.Buff!.StackName)
            {
                battle.QueueBetweenStepAction(new RemoveBuffBetweenStepAction(held));
            }
        }

        var instance = buff.CreateBuff();
        Buffs.Add(instance);
        instance.Parent = this;
        instance.Source = source;
        instance.NotifyBuffApplied(components, battle);
    }

    public void RemoveBuff(Battle battle, BuffInstance buffInstance)
    {
        // Remove fails for a buff that is already gone, so a removal queued twice takes effect
        // once.
        if (Buffs.Remove(buffInstance))
        {
            OnStatBuffsChanged();
            buffInstance.NotifyBuffRemoved(battle);
        }
    }

    public void NotifyAbilityUsed(Ability ability)
    {
        abilityUsages ??= [];
        abilityUsages[ability.Name] = abilityUsages.GetValueOrDefault(ability.Name) + 1;
    }

    public bool UseLimitExceeded(Ability ability)
    {
        // A limit of 0 means no limit. With a limit of 2, the second use brings the count to 2 and
        // the ability is spent.
        return ability.UseLimit != 0 && (abilityUsages?.GetValueOrDefault(ability.Name) ?? 0) >= ability.UseLimit;
    }

    public void SetProperty(string key, object value) => properties.Set(key, value);

    /// <summary>Finds a value only under exactly the type it was stored with.</summary>
    public bool TryGetProperty<T>(string key, out T? value) => properties.TryGet(key, out value);

    public void NotifyTimePassed(Battle battle, int tuPassed)
    {
        TimeInBattle += tuPassed;
        // A buff that adds to or removes from this list during the walk makes the loop throw; the
        // same holds for the event loops below.
        foreach (var buff in Buffs)
        {
            buff.NotifyTimePassed(battle, tuPassed);
        }
    }

    public void NotifyTurnStart(Battle battle, BattleMonsterInstance activeMonster)
    {
        foreach (var buff in Buffs)
        {
            buff.NotifyTurnStart(battle, activeMonster);
        }
    }

    public void NotifyOnTurn(Battle battle, BattleMonsterInstance activeMonster)
    {
        foreach (var buff in Buffs)
        {
            buff.NotifyOnTurn(battle, activeMonster);
        }
    }

    public void NotifyTurnEnd(Battle battle, BattleMonsterInstance activeMonster)
    {
        foreach (var buff in Buffs)
        {
            buff.NotifyTurnEnd(battle, activeMonster);
        }
    }

    public void NotifyMonsterEntered(Battle battle, BattleMonsterInstance enteredMonster)
    {
        foreach (var buff in Buffs)
        {
            buff.NotifyMonsterEntered(battle, enteredMonster);
        }
    }

    public void NotifyMonsterLeft(Battle battle, BattleMonsterInstance leftMonster)
    {
        foreach (var buff in Buffs)
        {
            buff.NotifyMonsterLeft(battle, leftMonster);
        }
    }

    public void NotifyMonsterDeath(Battle battle, BattleMonsterInstance? killer, BattleMonsterInstance dead)
    {
        foreach (var buff in Buffs)
        {
            buff.NotifyMonsterDeath(battle, killer, dead);
        }
    }

    /// <summary>
    /// Tells the dying monster's own buffs; Battle.NotifyMonsterDeath tells those of the monsters
    /// on the field.
    /// </summary>
    public void NotifyDied(Battle battle)
    {
        foreach (var buff in Buffs)
        {
            buff.NotifyDied(battle, SourceOfDeath);
        }
    }

    public void NotifyBattleStarted(Battle battle)
    {
        foreach (var buff in Buffs)
        {
            buff.NotifyBattleStarted(battle);
        }
    }

    public void NotifyDealtDamage(Battle battle, BattleMonsterInstance attacker, BattleMonsterInstance defender, long finalDamage)
    {
        foreach (var buff in Buffs)
        {
            buff.NotifyDealtDamage(battle, attacker, defender, finalDamage);
        }
    }

    public void NotifyTookDamage(
        Battle battle, BattleMonsterInstance attacker, BattleMonsterInstance defender, long finalDamage, List<string>? flags)
    {
        foreach (var buff in Buffs)
        {
            buff.NotifyTookDamage(battle, attacker, defender, finalDamage, flags);
        }
    }

    public void NotifyWillDie(Battle battle, long startHp)
    {
        foreach (var buff in Buffs)
        {
            buff.NotifyWillDie(battle, startHp);
        }
    }

    /// <summary>
    /// One refusal decides, and the buffs after it are not asked. Without buffs, death is allowed.
    /// </summary>
    public bool AllowDeath(Battle battle, long startHp, List<string>? flags, bool forceAllowDeath)
    {
        foreach (var buff in Buffs)
        {
            if (!buff.AllowDeath(battle, startHp, flags, forceAllowDeath))
            {
                return false;
            }
        }

        return true;
    }

    public bool AllowHitTarget(
        Battle battle, BattleMonsterInstance attacker, List<BattleMonsterInstance> targets, List<string>? abilityFlags)
    {
        foreach (var buff in Buffs)
        {
            if (!buff.AllowHitTarget(battle, attacker, targets, abilityFlags))
            {
                return false;
            }
        }

        return true;
    }

    /// <summary>
    /// BattleAI also asks this while it only weighs an ability, so a buff must not treat the
    /// question as an attack.
    /// </summary>
    public bool CanAbilityHit(
        Battle battle, BattleMonsterInstance attacker, List<BattleMonsterInstance> targets, List<string>? abilityFlags)
    {
        foreach (var buff in Buffs)
        {
            if (!buff.CanAbilityHit(battle, attacker, targets, abilityFlags))
            {
                return false;
            }
        }

        return true;
    }

    public bool IsProtector()
    {
        foreach (var buff in Buffs)
        {
            if (buff.IsProtector())
            {
                return true;
            }
        }

        return false;
    }

    /// <summary>
    /// The first buff that reports true ends the round, so later buffs do not get to alter the
    /// targets.
    /// </summary>
    public void ModifyTargeting(
        Battle battle,
        BattleMonsterInstance source,
        Ability ability,
        List<BattleMonsterInstance> targets,
        List<BattleMonsterInstance> protectees)
    {
        foreach (var buff in Buffs)
        {
            if (buff.ModifyTargeting(battle, source, ability, targets, protectees))
            {
                return;
            }
        }
    }

    /// <summary>
    /// Each buff gets what the one before it returned, so age matters: from 100, adding 20 and then
    /// doubling gives 240, the other way round 220. No limit is applied here.
    /// </summary>
    public float ModifyDamageAmount(
        Battle battle, BattleMonsterInstance source, BattleMonsterInstance target, float damage, List<string>? flags)
    {
        foreach (var buff in Buffs)
        {
            damage = buff.ModifyDamageAmount(battle, source, target, damage, flags);
        }

        return damage;
    }

    public int ModifyTuAmount(int tu)
    {
        foreach (var buff in Buffs)
        {
            tu = buff.ModifyTuAmount(tu);
        }

        return tu;
    }

    /// <summary>
    /// The oldest disabling buff sets the delay, not the longest one: 30 before 50 gives 30.
    /// </summary>
    public bool IsDisabled(out int delay)
    {
        foreach (var buff in Buffs)
        {
            if (buff.IsDisabled(out delay))
            {
                return true;
            }
        }

        delay = 0;
        return false;
    }

    public override string ToString() => $"{Mi?.ModelType} #{Id}";

    /// <summary>Given stats skip the formula; only the war still weakens them.</summary>
    private void TakeStats(Dictionary<BattleStats, long> stats, int warWins)
    {
        var loss = MonsterInstance.WarWinDebuff(warWins);
        foreach (var (stat, value) in stats)
        {
            // Relies on the order of the enum: stats declared before HP are base stats and stay
            // whole.
            var isBaseStat = stat < BattleStats.HP;
            // The loss is rounded up: a loss of 0.15 on 1001 is 150.15, so 151 goes and 850 stays.
            startingStats[stat] = isBaseStat ? value : value - Truncation.ToInt64(MathF.Ceiling(loss * value));
        }

        cachedBattleStats = startingStats.Copy();
    }

    /// <summary>A buff that changes stats came or went.</summary>
    internal void OnStatBuffsChanged() => statsAreStale = true;

    private void ComputeBuffedStats()
    {
        // Cleared before the buffs are asked, so that a change reported while they answer marks
        // the stats stale again.
        statsAreStale = false;
        statsHangOnConditions = false;
        foreach (var buff in Buffs)
        {
            statsHangOnConditions |= buff.StatsHangOnConditions;
        }

        // Results are stored one by one, so a buff that reads an earlier stat, such as Atk, while
        // asked for a later one gets the new value.
        foreach (var stat in BuffedStats)
        {
            // Scalars add up instead of multiplying: 0.25 and 0.5 give 1.75, so 1000 becomes 1750.
            var scalar = 1f;
            foreach (var buff in Buffs)
            {
                scalar += buff.ScalarForStat(Battle!, stat);
            }

            // A sum below 0 counts as 0, and the result is at least 1, which keeps MaxHp from
            // being 0 as the divisor in HpPercent.
            cachedBattleStats[stat] = Math.Max(1, Truncation.ToInt64(startingStats[stat] * MathF.Max(0f, scalar)));
        }
    }
}
