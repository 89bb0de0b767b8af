using Brindle.Battle;

namespace Duskmere;

public static partial class Tables
{
    /// <summary>
    /// Chooses what a gem is merged from: a gem is worth twice one of the level below, a gem of level 1 two fragments.
    /// Large gems go first. The merge's price is added to the package.
    /// </summary>
    /// <param name="freeGems">Gems of the family by name, none of them worn.</param>
    /// <returns>Whether there is enough, and how many of each level are used; level 0 are fragments.</returns>
    public static (bool Possible, Dictionary<int, int> Used) GetGemsForMerge(
        Gem gem,
        IReadOnlyDictionary<string, int>? freeGems,
        int fragments,
        PackagePayout costPackage)
    {
        var used = new Dictionary<int, int>();
        var missing = 1 << gem.Level;
        var level = gem.Level;
        if (freeGems is { Count: > 0 })
        {
            for (; level > 0 && missing > 0; level--)
            {
                var held = freeGems.GetValueOrDefault(Gem.GenerateName(gem, level));
                if (held <= 0) continue;

                var worth = 1 << level;
                used[level] = Math.Min(held, (missing + worth - 1) / worth);
                missing -= used[level] * worth;
            }
        }

        if (missing > 0) used[0] = missing;
        AddMergeCosts(gem, used, level, costPackage);
        return (missing <= fragments, used);
    }

    /// <summary>The materials of a merge as a bundle.</summary>
    public static PackagePayout GemsPackagePayout(Gem gem, IReadOnlyDictionary<int, int> used)
    {
        var materials = new PackagePayout { Gems = [], ImproveItems = [] };
        foreach (var (level, count) in used)
        {
            if (level == 0) materials.AddImproveItems(ImproveItemName.GemFragment, count);
            else materials.AddGems(Gem.GenerateName(gem, level), count);
        }

        return materials;
    }

    /// <summary>What was paid for the gems that go in needn't be paid again.</summary>
    private static void AddMergeCosts(Gem gem, Dictionary<int, int> used, int lastLevel, PackagePayout costPackage)
    {
        var priceIndex = Math.Min(gem.Level, GemGoldCosts.Length - 1);
        long gold = GemGoldCosts[priceIndex];
        long stones = GemStoneCosts[priceIndex];
        foreach (var (level, count) in used)
        {
            if (level == 0) continue;

            gold -= (long)count * GemGoldCosts[level - 1];
            stones -= (long)count * GemStoneCosts[level - 1];
        }

        if (gold < 0)
        {
            throw new InvalidOperationException(
                $"Gold cost should not be negative {gold}. Desired level {lastLevel}. Initial desired costs {GemGoldCosts[priceIndex]}");
        }

        if (stones < 0) throw new InvalidOperationException("Stone cost should not be negative");

        if (gold > 0) costPackage.AddCurrency(Constants.GOLD, gold);
        if (stones > 0) costPackage.AddCurrency(Constants.FSTONES, stones);
    }
}
