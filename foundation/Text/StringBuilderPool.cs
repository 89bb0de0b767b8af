/*
 * Keeps released text builders in a locked set and hands them out again, so that callers on
 * several threads can share them. A builder is in the set only while nobody uses it.
 */
using System.Text;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Text builders for a short use. Callers must release a builder after use.</summary>
public static class StringBuilderPool
{
    private const int Most = 10000;

    private static readonly Lock gate = new();
    private static readonly HashSet<StringBuilder> s_Pool = new(10);

    public static StringBuilder Get()
    {
        lock (gate)
        {
            using var free = s_Pool.GetEnumerator();
            if (!free.MoveNext())
                return new();
            var builder = free.Current;
            s_Pool.Remove(builder);
            return builder;
        }
    }

    /// <summary>Disposing the result releases the builder.</summary>
    public static IDisposable Get(out StringBuilder builder)
    {
        // A lambda can't capture an out parameter, hence the second variable.
        var taken = builder = Get();
        return new Release(() => Release(taken));
    }

    public static void Release(StringBuilder builder)
    {
        lock (gate)
        {
            // A builder released twice could otherwise reach two callers at once.
            if (s_Pool.Contains(builder))
                throw new InvalidOperationException("This text builder was given back already.");
            builder.Clear();
            // Beyond the limit, the builder is left to the garbage collector.
            if (s_Pool.Count < Most)
                s_Pool.Add(builder);
        }
    }
}
