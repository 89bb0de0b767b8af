namespace Brindle;

/// <summary>
/// Searches a sorted range with a three-way test: 0 is a match, a negative result means that the match is before the index, a positive one after it.
/// </summary>
public static class CollectionsSearch
{
    /// <summary>Returns a matching index, or the complement of the index where a match would be inserted.</summary>
    public static int BinarySearch(int min, int max, Func<int, int> predicate)
    {
        while (min < max)
        {
            var middle = Middle(min, max);
            var side = predicate(middle);
            if (side == 0)
                return middle;
            if (side < 0)
                max = middle;
            else
                min = middle + 1;
        }
        return ~max;
    }

    /// <summary>The lowest matching index, or -1.</summary>
    public static int LowerBoundSearch(int min, int max, Func<int, int> predicate)
    {
        var found = -1;
        while (min < max)
        {
            var middle = Middle(min, max);
            var side = predicate(middle);
            if (side == 0)
                found = middle;
            if (side <= 0)
                max = middle;
            else
                min = middle + 1;
        }
        return found;
    }

    /// <summary>The highest matching index, or -1.</summary>
    public static int UpperBoundSearch(int min, int max, Func<int, int> predicate)
    {
        var found = -1;
        while (min < max)
        {
            var middle = Middle(min, max);
            var side = predicate(middle);
            if (side == 0)
                found = middle;
            if (side < 0)
                max = middle;
            else
                min = middle + 1;
        }
        return found;
    }

    private static int Middle(int min, int max) => min + (int)((uint)(max - min) / 2);
}
