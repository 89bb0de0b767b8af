using Productions = System.Collections.Generic.Dictionary<string, System.Collections.Generic.Dictionary<int,
    System.Collections.Generic.Dictionary<int, float>>>;

namespace Duskmere;

public static partial class CampusUtils
{
    /// <summary>
    /// What one building brings in a second, by letter: each level adds a tenth more than the one before. A kept result is handed out itself,
    /// so nobody changes it. Continuing from a cached lower level starts the growth again: game and server do the same in time skips.
    /// </summary>
    public static Dictionary<int, float> FormattedCapitalProductionPerSecondToAmount(
        string buildingName, string baseProduction, string baseIncrease, int level, Productions? calculatedProductions)
    {
        var (amount, index) = FormattedStringToAmount(baseProduction);
        var (increase, increaseIndex) = FormattedStringToAmount(baseIncrease);
        var production = new Dictionary<int, float> { [index] = amount };
        if (level >= 2)
            AddAmountToLetterIndexedDictionary(production, increase, increaseIndex);

        var next = 3;
        Dictionary<int, Dictionary<int, float>>? kept = null;
        if (calculatedProductions != null && calculatedProductions.TryGetValue(buildingName, out kept))
        {
            if (kept.TryGetValue(level, out var known))
                return known;
            foreach (var below in kept.Keys.Where(x => x > 3 && x < level).OrderDescending().Take(1))
                (production, next) = (new(kept[below]), below);
        }

        for (; next <= level; next++)
        {
            increase *= 1.1f;
            if (increase > ClientCampus.MAX_PER_INDEX)
                (increase, increaseIndex) = (increase / 1000, increaseIndex + 1);
            AddAmountToLetterIndexedDictionary(production, increase, increaseIndex);
        }

        if (calculatedProductions == null)
            return production;
        if (kept == null)
            calculatedProductions[buildingName] = kept = [];
        return kept[level] = production;
    }
}
