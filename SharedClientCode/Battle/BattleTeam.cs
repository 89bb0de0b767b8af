namespace Brindle.Battle;

/// <summary>One side of a battle: four slots on the field, a waiting list, and the dead.</summary>
public sealed class BattleTeam
{
    public const int ACTIVE_TEAM_SIZE = 4;

    public string? Id { get; set; }

    /// <summary>The computer plays this team.</summary>
    public bool Ai { get; set; }

    /// <summary>The first one enters first.</summary>
    public List<BattleMonsterInstance> Reinforcements { get; private init; } = [];

    /// <summary>Always four slots, with null for an empty one.</summary>
    public List<BattleMonsterInstance?> ActiveMonsters { get; private init; } = [null, null, null, null];

    /// <summary>In order of death.</summary>
    public List<BattleMonsterInstance> DeadMonsters { get; private init; } = [];

    public int Spirit { get; set; }

    public int PlayerRank { get; set; }

    public int WarWins { get; set; }

    /// <summary>Buffs that every monster of the team gets when it enters.</summary>
    public List<string>? ExtraPassiveBuffs { get; set; }

    /// <summary>The occupied slots, in slot order.</summary>
    public OccupiedSlots Field => new(ActiveMonsters);

    public bool HasEmptyActiveSlot => ActiveMonsters.Contains(null);

    public bool IsEmpty => Reinforcements.Count == 0 && !Field.Any;

    public static BattleTeam FromData(BattleTeamData data)
    {
        return new BattleTeam
        {
            ActiveMonsters = data.ActiveMonsters.ConvertAll(monster => monster is { } present ? BattleMonsterInstance.FromData(present) : null),
            Reinforcements = data.Reinforcements.ConvertAll(BattleMonsterInstance.FromData),
            DeadMonsters = data.DeadMonsters.ConvertAll(BattleMonsterInstance.FromData),
            Id = data.Id,
            Ai = data.Ai,
            WarWins = data.WarWins,
            Spirit = data.Spirit,
            PlayerRank = data.PlayerRank,
        };
    }

    public BattleTeamData ToData(Battle battle, IModelContainerProvider<MonsterConditions> monsterConditionsProvider)
    {
        return new BattleTeamData
        {
            Id = Id,
            Ai = Ai,
            Reinforcements = Reinforcements.ConvertAll(monster => monster.ToData(battle, monsterConditionsProvider)),
            ActiveMonsters = ActiveMonsters.ConvertAll(monster => monster?.ToData(battle, monsterConditionsProvider)),
            DeadMonsters = DeadMonsters.ConvertAll(monster => monster.ToData(battle, monsterConditionsProvider)),
            Spirit = Spirit,
            PlayerRank = PlayerRank,
            WarWins = WarWins,
        };
    }

    public bool MonsterInReinforcements(BattleMonsterInstance monster) => Reinforcements.Contains(monster);

    public bool MonsterInActive(BattleMonsterInstance monster) => ActiveMonsters.Contains(monster);

    public bool MonsterInDead(BattleMonsterInstance monster) => DeadMonsters.Contains(monster);

    public bool MonsterInTeam(BattleMonsterInstance monster)
    {
        return MonsterInActive(monster) || MonsterInReinforcements(monster) || MonsterInDead(monster);
    }

    public List<BattleMonsterInstance> AllMonsters()
    {
        var all = new List<BattleMonsterInstance>(Reinforcements);
        foreach (var monster in Field)
        {
            all.Add(monster);
        }

        all.AddRange(DeadMonsters);
        return all;
    }

    /// <summary>Moves the first waiting monster into the first empty slot and returns it; null when there is no empty slot.</summary>
    public BattleMonsterInstance? AddMonsterToActive()
    {
        var slot = ActiveMonsters.IndexOf(null);
        if (slot < 0)
        {
            return null;
        }

        var monster = Reinforcements[0];
        Reinforcements.RemoveAt(0);
        ActiveMonsters[slot] = monster;
        return monster;
    }

    /// <summary>Puts a monster at a place in the waiting list. Only places 0 to 4 that the list has are honoured; any other means the end.</summary>
    public void AddMonsterToReinforcements(BattleMonsterInstance monster, int position)
    {
        var inside = position >= 0 && position <= ActiveMonsters.Count && position <= Reinforcements.Count;
        Reinforcements.Insert(inside ? position : Reinforcements.Count, monster);
    }

    public void RemoveDeadMonsterFromActive(BattleMonsterInstance monster)
    {
        var slot = ActiveMonsters.IndexOf(monster);
        if (slot >= 0)
        {
            ActiveMonsters[slot] = null;
            DeadMonsters.Add(monster);
        }
    }

    /// <summary>Takes a waiting monster out of the battle without notifying any buff.</summary>
    public void KillMonsterInReinforcementsAtIndex(int index)
    {
        DeadMonsters.Add(Reinforcements[index]);
        Reinforcements.RemoveAt(index);
    }
}
