using System.Text.Json.Serialization;
using Duskmere;

namespace Brindle.Battle;

/// <summary>What one side brings to a battle.</summary>
public sealed class BattleLineup(List<MonsterInstance>? lineup, string? id)
{
    /// <summary>The id of a computer side in a local battle.</summary>
    public const string AI_ID = "AI";

    public const string AI_ID2 = "AI2";

    /// <summary>In the order in which they enter.</summary>
    public List<MonsterInstance>? Lineup { get; set; } = lineup;

    /// <summary>Fixed stats for some of the lineup; they skip the stat formulas.</summary>
    [JsonConverter(typeof(OverrideStatsConverter))]
    public Dictionary<MonsterInstance, Dictionary<BattleStats, long>>? OverrideStats { get; set; }

    public RelationshipBuffs? StatBuffs { get; set; }

    /// <summary>Buffs that every monster of the side gets when it enters.</summary>
    public List<string>? PassiveBuffs { get; set; }

    public float CampusStatBonus { get; set; }
    public string? ID { get; set; } = id;

    /// <summary>The computer plays this side.</summary>
    public bool AI { get; set; }

    public int PlayerRank { get; set; }

    /// <summary>Each win in the current war weakens the side a little.</summary>
    public int WarWins { get; set; }

    public float FinalBaseStatScalar { get; set; } = 1;

    /// <summary>Time units that the first monsters on the field start later.</summary>
    public int TimePenalty { get; set; }
}
