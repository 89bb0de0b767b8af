namespace Brindle.Battle;

/// <summary>
/// Orders that decide a battle. All are stable, and every draw is made even when its result can't matter:
/// the number of draws is part of the outcome.
/// </summary>
public static class BattleOrder
{
    /// <summary>Draws once for each item, in their order, and sorts them by their draws.</summary>
    public static void OrderByDraw<T>(this IBattleRandom random, List<T> items)
    {
        Span<int> draws = stackalloc int[Math.Min(items.Count, 64)];
        if (items.Count > draws.Length)
        {
            draws = new int[items.Count];
        }

        for (var i = 0; i < items.Count; i++)
        {
            draws[i] = random.RandomNext();
        }

        SortByKeys(items, draws);
    }

    /// <summary>Sorts items by the key at the same place, smallest first; equal keys keep their order.</summary>
    public static void SortByKeys<T, TKey>(List<T> items, Span<TKey> keys)
        where TKey : IComparable<TKey>
    {
        for (var i = 1; i < items.Count; i++)
        {
            var item = items[i];
            var key = keys[i];
            var place = i;
            while (place > 0 && keys[place - 1].CompareTo(key) > 0)
            {
                items[place] = items[place - 1];
                keys[place] = keys[place - 1];
                place--;
            }

            items[place] = item;
            keys[place] = key;
        }
    }
}
