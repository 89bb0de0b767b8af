/*
 * Compares instances by content where either side may be missing: two nulls are equal, a null and
 * an instance are not. Arrays are compared slot by slot, so the order counts.
 */
namespace Brindle.Battle;

public static class ContentEquality
{
    public static bool ContentEqualityCheck<T>(T? item, T? other)
        where T : class, IContentEquality<T> =>
        item == null ? other == null : other != null && item.ContentsAreEqual(other);

    public static bool ContentEqualityCollectionAreEqual<T>(T?[]? items, T?[]? others)
        where T : class, IContentEquality<T>
    {
        // True only when both are null.
        if (items == null || others == null) return items == others;
        if (items.Length != others.Length) return false;

        for (var i = 0; i < items.Length; i++)
        {
            if (!ContentEqualityCheck(items[i], others[i])) return false;
        }

        return true;
    }
}
