using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// What a view reads of its user objects while it is initialized. An object that has the type of none of its reads was meant for another view,
/// which would open empty.
/// </summary>
internal sealed class UserObjectReads
{
    [ThreadStatic] private static UserObjectReads? current;

    /// <summary>By index the type that was asked for; none once the object had it.</summary>
    private readonly Dictionary<int, Type?> misses = [];

    public static void Note<T>(object? given, int index)
    {
        if (current is not { } reads || given is null)
            return;
        if (given is T)
            reads.misses[index] = null;
        else
            reads.misses.TryAdd(index, typeof(T));
    }

    /// <exception cref="ArgumentException">The view was given something that it can't show.</exception>
    public static void During(Action<object?[]?> initialize, object?[]? userObjects, string view)
    {
        var (former, reads) = (current, new UserObjectReads());
        current = reads;
        try
        {
            initialize(userObjects);
        }
        finally
        {
            current = former;
        }
        foreach (var (index, expected) in reads.misses)
        {
            if (expected is null)
                continue;
            var mistake = $"{view} expects a {expected.Name} as user object {index}, and was given a {userObjects![index]!.GetType().Name}.";
            // Navigation hands texts and flags to whatever screen it leads to; one that has no use for them opens as if it came without.
            if (userObjects[index] is not (string or bool))
                throw new ArgumentException(mistake);
            Log.Info(mistake);
        }
    }
}
