using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// Delays the change notifications of observable models while many of them change, until the last lock is released.
/// <c>using (DeferredObservableState.UpdateScope())</c> is the safe way to lock.
/// </summary>
public static class DeferredObservableState
{
    [ThreadStatic] private static int locks;
    [ThreadStatic] private static List<Action>? waiting;

    public static bool IsLocked => locks > 0;

    public static void BeginUpdateLock() => locks++;

    /// <summary>Releases a lock. The last release runs the delayed actions in their order; if one fails, the others still run.</summary>
    public static void ReleaseUpdateLock()
    {
        if (--locks > 0 || waiting is not { } actions)
            return;
        waiting = null;
        var end = new CleanUpSteps();
        foreach (var action in actions)
            end.Run(action);
        end.Report();
    }

    public static IDisposable UpdateScope()
    {
        BeginUpdateLock();
        return new Release(ReleaseUpdateLock);
    }

    /// <summary>Runs the action when the last lock is released, or at once while nothing is locked.</summary>
    public static void DeferAction(Action action)
    {
        if (IsLocked)
            (waiting ??= []).Add(action);
        else
            action();
    }
}
