using Brindle.Battle;

namespace Duskmere;

/// <summary>All that went into a fight that the server decided. The same seed gives the same fight again.</summary>
public sealed class ServerBattleConfig
{
    public int Seed { get; set; }
    public string P1 { get; set; } = null!;
    public string P2 { get; set; } = null!;
    public string P1Name { get; set; } = null!;
    public string P2Name { get; set; } = null!;
    public string? P1GuildName { get; set; }
    public string? P2GuildName { get; set; }
    public string? P1Favorite { get; set; }
    public string? P2Favorite { get; set; }
    public string? P1Message { get; set; }
    public string? P2Message { get; set; }

    /// <summary>0 when the server leaves it out.</summary>
    public long P1TPower { get; set; }

    public long P2TPower { get; set; }
    public List<MonsterInstance>? P1Mobs { get; set; }
    public List<MonsterInstance>? P2Mobs { get; set; }
    public RelationshipBuffs? Team1StatBuffs { get; set; }
    public RelationshipBuffs? Team2StatBuffs { get; set; }
    public List<string>? Team1PassiveBuffs { get; set; }
    public List<string>? Team2PassiveBuffs { get; set; }
    public float Team1CampusStatBonus { get; set; }
    public float Team2CampusStatBonus { get; set; }
    public int Team1Rank { get; set; }
    public int Team2Rank { get; set; }

    /// <summary>Each win in a war costs some strength.</summary>
    public int Team1WarWins { get; set; }

    public int Team2WarWins { get; set; }
    public int Team1TimePenalty { get; set; }
    public int Team2TimePenalty { get; set; }

    /// <summary>In a war: the platoon key.</summary>
    public string? P1Extra { get; set; }

    public string? P2Extra { get; set; }

    public float Team1FinalBaseStatScalar { get; set; } = 1f;
    public float Team2FinalBaseStatScalar { get; set; } = 1f;
    public string BattleBackground { get; set; } = "uibg_battlestreet";

    /// <summary>What both sides bring, the same for the server that decides and the game that shows it. The computer plays both.</summary>
    public (BattleLineup First, BattleLineup Second) CreateLineups() => (
        new(P1Mobs, P1)
        {
            AI = true,
            StatBuffs = Team1StatBuffs,
            PassiveBuffs = Team1PassiveBuffs,
            CampusStatBonus = Team1CampusStatBonus,
            PlayerRank = Team1Rank,
            WarWins = Team1WarWins,
            FinalBaseStatScalar = Team1FinalBaseStatScalar,
            TimePenalty = Team1TimePenalty,
        },
        new(P2Mobs, P2)
        {
            AI = true,
            StatBuffs = Team2StatBuffs,
            PassiveBuffs = Team2PassiveBuffs,
            CampusStatBonus = Team2CampusStatBonus,
            PlayerRank = Team2Rank,
            WarWins = Team2WarWins,
            FinalBaseStatScalar = Team2FinalBaseStatScalar,
            TimePenalty = Team2TimePenalty,
        });
}
