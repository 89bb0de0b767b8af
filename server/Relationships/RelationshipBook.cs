using Duskmere;

namespace Nightlore.Server;

/// <summary>Bonuses of completed relationships.</summary>
internal static class RelationshipBook
{
    public static RelationshipBuffs BuffsOf(IReadOnlySet<string> completed, WorldContent content)
    {
        var sum = new RelationshipBuffs([], [], []);
        if (completed.Count == 0)
            return sum;
        foreach (var relationship in content.Relationships)
        {
            if (!completed.Contains(relationship.Name))
                continue;
            foreach (var (stat, amount) in relationship.Buffs?.FixedBonuses ?? [])
                sum.FixedBonuses![stat] = sum.FixedBonuses.GetValueOrDefault(stat) + amount;
            foreach (var (stat, part) in relationship.Buffs?.PercentBonuses ?? [])
                sum.PercentBonuses![stat] = sum.PercentBonuses.GetValueOrDefault(stat) + part;
            foreach (var (stat, amount) in relationship.Buffs?.RankScaleBonuses ?? [])
                sum.RankScaleBonuses![stat] = sum.RankScaleBonuses.GetValueOrDefault(stat) + amount;
        }
        return sum;
    }
}
