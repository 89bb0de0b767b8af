using Brindle.Battle;

namespace Duskmere;

public static class ListExtensions
{
    public static T? LastObject<T>(this IReadOnlyList<T> list) => list.Count == 0 ? default : list[^1];

    public static T? PopAt<T>(this IList<T> list, int index)
    {
        if (index >= list.Count)
        {
            return default;
        }

        var popped = list[index];
        list.RemoveAt(index);
        return popped;
    }

    public static T? RandomObject<T>(this IReadOnlyList<T> list, CryptoRandom random) =>
        list.Count == 0 ? default : list[random.Next(list.Count)];

    public static T? RemoveRandomObject<T>(this IList<T> list, CryptoRandom random) => list.PopAt(random.Next(list.Count));

    public static List<T> RandomizedCopy<T>(this IEnumerable<T> list, CryptoRandom random)
    {
        var rest = list.ToList();
        var copy = new List<T>(rest.Count);
        while (rest.Count > 0)
        {
            copy.Add(rest.RemoveRandomObject(random)!);
        }

        return copy;
    }

    public static bool ContainsAny<T>(this IEnumerable<T> a, ICollection<T> b) => a.Any(b.Contains);

    /// <summary>Puts the elements behind those of the other array, which may be absent.</summary>
    public static void AppendTo<T>(this T[]? arr, ref T[]? otherArr)
    {
        if (arr != null)
        {
            otherArr = otherArr == null ? arr : [.. otherArr, .. arr];
        }
    }

    /// <summary>The battle's own source, so that server and client shuffle alike.</summary>
    public static void ShuffleBattleList<T>(this List<T> list, IBattleRandom random)
    {
        for (var count = list.Count; count > 1; count--)
        {
            var pick = random.RandomNext(0, count);
            (list[count - 1], list[pick]) = (list[pick], list[count - 1]);
        }
    }
}
