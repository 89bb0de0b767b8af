using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// Records how a view reads its user objects while it is initialized. An object that has none of the types that were read was meant for another view,
/// and this view would open empty.
/// </summary>
internal sealed class UserObjectReads
{
    [ThreadStatic] private static UserObjectReads? current;

    /// <summary>The type that was expected at each index, or null if the object had the expected type.</summary>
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

    /// The view was given an object that it can't show.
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
            // Navigation passes texts and flags to any screen. A screen that doesn't use them opens as if there were none.
            if (userObjects[index] is not (string or bool))
                throw new ArgumentException(mistake);
            Log.Info(mistake);
        }
    }
}
