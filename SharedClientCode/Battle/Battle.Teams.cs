/*
 * Keeps the two teams, their spirit and the entry and exit of monsters, and passes battle events
 * on to whoever is on the field. SetStartingTeams has to run before any lookup or event, since
 * these read both teams without a null check. A monster is generated and registered by id, waits
 * in its team, and gets a place in the time queue and its passive buffs when it enters a slot.
 * Slots, queue and saved hit points have to change together whenever a monster comes or goes.
 */
using System.Runtime.InteropServices;
using Duskmere;

namespace Brindle.Battle;

/// <summary>Teams, reinforcements, spirit, and the events that all monsters on the field receive.</summary>
public sealed partial class Battle
{
    public void SetStartingTeams(BattleTeam first, BattleTeam second)
    {
        team1 = first;
        team2 = second;
    }

    public List<BattleTeam> GetTeams() => [team1!, team2!];

    /// <summary>All monsters on the field, team 1 first: the order in which they receive events.</summary>
    public OccupiedSlots Field => new(team1!.ActiveMonsters, team2!.ActiveMonsters);

    /// <summary>A monster in neither team counts as team 2's.</summary>
    public BattleTeam TeamForMonster(BattleMonsterInstance monster) => team1!.MonsterInTeam(monster) ? team1 : team2!;

    /// <summary>
    /// A monster in neither team gets team 1 as its enemy, because TeamForMonster counts it as team
    /// 2's.
    /// </summary>
    public BattleTeam EnemyTeamForMonster(BattleMonsterInstance monster) => TeamForMonster(monster) == team1 ? team2! : team1!;

    public bool SameTeam(BattleMonsterInstance one, BattleMonsterInstance other) => TeamForMonster(one) == TeamForMonster(other);

    public BattleMonsterInstance MonsterForId(int id) => battleMonsterIds[id];

    public int TuForMonster(BattleMonsterInstance monster) => battleQueue.TimeForMonster(monster);

    /// <summary>Lets time run to the next actor, and sends the new order to the view.</summary>
    public int AdvanceQueueToNext()
    {
        var tuPassed = battleQueue.AdvanceQueueToFront();
        if (!IsHeard)
        {
            // No packet will carry the jumpers off here, so they are dropped; otherwise they would
            // pile up turn after turn.
            battleQueue.ForgetQueueJumpers();
            return tuPassed;
        }

        AddPacket(new BattleQueueChangePacket
        {
            queue = battleQueue.GetQueueById(),
            jumpers = battleQueue.GetQueueJumpersAndClear(),
        });
        return tuPassed;
    }

    public void MoveMonsterToTu(BattleMonsterInstance monster, int tu)
    {
        if (IsOnField(monster))
        {
            battleQueue.SetTuForMonsterWithPriority(monster, tu);
        }
    }

    public void AddTuToMonster(BattleMonsterInstance monster, int tu, bool priority)
    {
        if (IsOnField(monster))
        {
            battleQueue.AddTuToMonster(monster, tu, priority);
        }
    }

    /// <summary>Fills empty slots from the waiting lists, team 2 first, and returns the monsters that entered.</summary>
    public List<BattleMonsterInstance> AddReinforcementsToBattlefield(int team1EnterPenalty, int team2EnterPenalty)
    {
        // Both teams pass the same generator to the queue, so swapping these two calls could
        // change the outcome for a given seed.
        var entered = new List<BattleMonsterInstance>();
        AddReinforcementsToBattlefieldForTeam(team2!, team2EnterPenalty, entered);
        AddReinforcementsToBattlefieldForTeam(team1!, team1EnterPenalty, entered);
        return entered;
    }

    public BattleMonsterInstance GenerateBattleMonsterForMonsterInstance(
        MonsterInstance instance,
        BattleTeam team,
        Dictionary<BattleStats, long>? overrideStats,
        RelationshipBuffs? statBuffs,
        float campusStatBonus,
        float finalBaseStatScalar)
    {
        MarkViewDirty();
        // The records have to be cached before the check and the constructor below, which work
        // from them.
        instance.CacheSingleton(monsters);
        instance.CacheEquippedSingletons(postCards, accessories, subAccessories, spirits);
        if (instance.Monster == null)
        {
            throw new KeyNotFoundException($"The battle's content has no Monster named \"{instance.ModelType}\"");
        }

        var monster = new BattleMonsterInstance(
            instance, this, team.PlayerRank, statPresets, statBuffs, team.WarWins, campusStatBonus, overrideStats, finalBaseStatScalar);
        battleMonsterIds[monster.Id] = monster;
        monster.Spirit = STARTING_SPIRIT;
        return monster;
    }

    public BattleMonsterInstance GenerateBattleMonsterForType(string type, BattleTeam team)
    {
        return GenerateBattleMonsterForMonsterInstance(new MonsterInstance { ModelType = type }, team, null, null, 0, 1);
    }

    /// <summary>Sends a monster from the field back to the waiting list. It returns with the hit points it has now.</summary>
    public void PushMonsterToTeamReinforcements(BattleTeam team, BattleMonsterInstance monster, int position)
    {
        if (!team.MonsterInActive(monster))
        {
            return;
        }

        monsterSaveHp[monster.Id] = monster.Hp;
        // The slot is emptied, not removed, so the other monsters keep their positions.
        team.ActiveMonsters[team.ActiveMonsters.IndexOf(monster)] = null;
        team.AddMonsterToReinforcements(monster, position);
        battleQueue.Remove(monster);
        // The buffs go only at the end of the step. The monster is already off the field when the
        // next line tells the others, so its own buffs do not hear of its leaving.
        QueueBetweenStepAction(new ClearBuffsBetweenStepAction(monster));
        NotifyMonstersLeft([monster]);
    }

    public void AdjustSpirit(int amount, BattleMonsterInstance monster)
    {
        // With 4 spirit, an amount of 9 gives 10 and an amount of -6 gives 0; the excess is lost.
        monster.Spirit = Math.Clamp(monster.Spirit + amount, 0, MAX_SPIRIT);
    }

    public void AdjustTeamSpirit(int amount, BattleTeam team)
    {
        team.Spirit = Math.Clamp(team.Spirit + amount, 0, MAX_SPIRIT);
    }

    public void NotifyTimePassed(int tuPassed)
    {
        // Counts full stretches on the battle's whole clock, so leftovers carry over between
        // calls: from 90, a step of 120 gives 210, which passes 100 and 200 and gains 2.
        var before = TimePassed / TEAM_SPIRIT_REGEN_TU;
        TimePassed += tuPassed;
        var gained = TimePassed / TEAM_SPIRIT_REGEN_TU - before;
        if (gained > 0)
        {
            AdjustTeamSpirit(gained, team1!);
            AdjustTeamSpirit(gained, team2!);
            MarkViewDirty();
        }

        foreach (var monster in Field)
        {
            monster.NotifyTimePassed(this, tuPassed);
        }
    }

    public void NotifyBattleStarted()
    {
        foreach (var monster in Field)
        {
            monster.NotifyBattleStarted(this);
        }
    }

    public void NotifyTurnStart()
    {
        foreach (var monster in Field)
        {
            // The front of the queue is read again for each monster, so a buff that changes the
            // order changes what the monsters after it are told.
            monster.NotifyTurnStart(this, ActiveMonster);
        }
    }

    public void NotifyOnTurn()
    {
        foreach (var monster in Field)
        {
            monster.NotifyOnTurn(this, ActiveMonster);
        }
    }

    /// <summary>
    /// Takes the monster from the caller, because once it has acted another may stand at the front.
    /// </summary>
    public void NotifyTurnEnd(BattleMonsterInstance activeMonster)
    {
        foreach (var monster in Field)
        {
            monster.NotifyTurnEnd(this, activeMonster);
        }
    }

    public void NotifyMonstersEntered(List<BattleMonsterInstance> entered)
    {
        // Monsters from AddReinforcementsToBattlefield already stand in their slots, so each hears
        // of itself and of those that entered with it.
        foreach (var enteredMonster in entered)
        {
            foreach (var monster in Field)
            {
                monster.NotifyMonsterEntered(this, enteredMonster);
            }
        }
    }

    public void NotifyMonstersLeft(List<BattleMonsterInstance> left)
    {
        foreach (var leftMonster in left)
        {
            foreach (var monster in Field)
            {
                monster.NotifyMonsterLeft(this, leftMonster);
            }
        }
    }

    public void NotifyMonsterDeath(BattleMonsterInstance? killer, BattleMonsterInstance dead)
    {
        foreach (var monster in Field)
        {
            monster.NotifyMonsterDeath(this, killer, dead);
        }
    }

    /// <summary>Effects may still reach a monster that died or went back to the bench; they must not give it a turn there.</summary>
    private bool IsOnField(BattleMonsterInstance monster) => team1!.MonsterInActive(monster) || team2!.MonsterInActive(monster);

    private void AddReinforcementsToBattlefieldForTeam(BattleTeam team, int enterPenalty, List<BattleMonsterInstance> entered)
    {
        // Each gets one chance: a monster whose own buffs send it back would enter for ever.
        for (var chances = team.Reinforcements.Count; chances > 0 && team.Reinforcements.Count > 0; chances--)
        {
            if (team.AddMonsterToActive() is not { } monster)
            {
                return;
            }

            battleQueue.Add(enterPenalty + monster.EnterDelay, monster, Random);
            ApplyPassiveBuffs(team, monster);
            entered.Add(monster);
            MarkViewDirty();
            // A first entry starts at MaxHp, a monster that was sent back at what
            // PushMonsterToTeamReinforcements stored. Should that exceed its maximum, the next
            // RecalculateCachedBattleStats lowers it.
            monster.Hp = monsterSaveHp.TryGetValue(monster.Id, out var saved) ? saved : monster.MaxHp;
        }
    }

    /// <summary>
    /// The monster is its own source for all of these buffs. Held buffs are asked oldest first, so
    /// the order here, own passives, unique skill, team extras, also decides who is asked first.
    /// </summary>
    private void ApplyPassiveBuffs(BattleTeam team, BattleMonsterInstance monster)
    {
        var record = monster.Mi!.Monster!;
        // A null list gives an empty span, so a monster without passives needs no check.
        foreach (var buff in CollectionsMarshal.AsSpan(record.PassiveSkills))
        {
            ApplyBuff(buff, monster, monster);
        }

        if (record.UniqueSkills != null)
        {
            // Awakening picks a single entry: at 2 only UniqueSkills[2] applies, not those before
            // it.
            ApplyBuff(record.UniqueSkills[monster.Mi.Awakening], monster, monster);
        }

        foreach (var buff in CollectionsMarshal.AsSpan(team.ExtraPassiveBuffs))
        {
            ApplyBuff(buff, monster, monster);
        }
    }
}
