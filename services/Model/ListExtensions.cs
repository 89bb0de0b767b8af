using Nightlore.Engine;

namespace Nightlore;

/// <summary>Brings lists and arrays into a chance order, in place.</summary>
public static class ListExtensions
{
    public static void Shuffle<T>(this IList<T> list)
    {
        var random = Host.Current.Random;
        for (var i = list.Count; i > 1; i--)
        {
            var j = random.Next(i);
            (list[i - 1], list[j]) = (list[j], list[i - 1]);
        }
    }
}
