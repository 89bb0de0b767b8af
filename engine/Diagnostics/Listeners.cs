namespace Nightlore.Engine;

/// <summary>
/// Tells something to all who listen. Those of destroyed objects are left out, and one that fails keeps no other from hearing it.
/// </summary>
public static class Listeners
{
    /// <param name="what">What is told, for the log.</param>
    public static void Tell(this Action? listeners, string what) => Tell(listeners, 0, static (x, _) => x(), what);

    public static void Tell<T>(this Action<T>? listeners, T value, string what) => Tell(listeners, value, static (x, told) => x(told), what);

    /// <summary>Cancels, which calls all registered listeners.</summary>
    internal static void TellCancelled(this CancellationTokenSource? source, string what)
    {
        try
        {
            source?.Cancel();
        }
        catch (AggregateException e)
        {
            Log.Exception(e, $"Told of {what}");
        }
    }

    /// <summary>Nothing is allocated: some are told in every frame.</summary>
    private static void Tell<T, TValue>(T? listeners, TValue value, Action<T, TValue> call, string what) where T : Delegate
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            if (listener.Target is EngineObject { IsDestroyed: true })
                continue;
            try
            {
                call(listener, value);
            }
            catch (Exception e)
            {
                Log.Exception(e, $"{listener.Target?.GetType().Name}.{listener.Method.Name}, told of {what}");
            }
        }
    }
}
