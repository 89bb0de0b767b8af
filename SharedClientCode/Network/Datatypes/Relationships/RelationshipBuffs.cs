/*
 * Holds stat bonuses in three forms, each by stat: fixed amounts, fractions, and amounts that grow
 * with the player's rank. A dictionary may be null, so readers must allow for that.
 */
using Brindle.Battle;

namespace Duskmere;

/// <summary>Bonuses on stats.</summary>
public sealed class RelationshipBuffs
{
    public Dictionary<BattleStats, long>? FixedBonuses { get; set; }

    /// <summary>Fractions: 0.1 adds a tenth.</summary>
    public Dictionary<BattleStats, float>? PercentBonuses { get; set; }

    /// <summary>Multiplied by the player's rank.</summary>
    public Dictionary<BattleStats, int>? RankScaleBonuses { get; set; }

    /// <summary>
    /// Needed beside the other constructor for object initializers and for JSON.
    /// </summary>
    public RelationshipBuffs()
    {
    }

    /// <summary>
    /// Keeps the given dictionaries themselves, so later changes to them show up here.
    /// </summary>
    public RelationshipBuffs(
        Dictionary<BattleStats, long>? fixedBonuses,
        Dictionary<BattleStats, float>? percentBonuses,
        Dictionary<BattleStats, int>? rankScaleBonuses)
    {
        FixedBonuses = fixedBonuses;
        PercentBonuses = percentBonuses;
        RankScaleBonuses = rankScaleBonuses;
    }
}
