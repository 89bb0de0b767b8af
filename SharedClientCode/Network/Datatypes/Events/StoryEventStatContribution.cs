using System.Text.Json.Serialization;
using Brindle.Battle;

namespace Duskmere;

/// <summary>The bonus that a character or postcard gives during a season.</summary>
public sealed class StoryEventStatContribution
{
    public StoryEventStatContribution(BattleStats stat, List<float> bonusValues, bool isBonusFixed)
    {
        Stat = stat;
        BonusValues = bonusValues;
        IsBonusFixed = isBonusFixed;
        Buffs = [.. (bonusValues ?? []).Select(BuffOf)];
    }

    public long Start { get; set; }
    public BattleStats Stat { get; }

    /// <summary>One value per step: who has more copies gets further.</summary>
    public List<float> BonusValues { get; }

    /// <summary>Amounts, else percentages.</summary>
    public bool IsBonusFixed { get; }

    [JsonIgnore]
    public List<RelationshipBuffs> Buffs { get; }

    private RelationshipBuffs BuffOf(float value)
    {
        var buffs = new RelationshipBuffs([], [], []);
        if (IsBonusFixed) buffs.FixedBonuses![Stat] = (long)value;
        else buffs.PercentBonuses![Stat] = value;
        return buffs;
    }
}
