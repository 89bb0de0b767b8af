namespace Nightlore.Engine;

/// <summary>Something to undo, once.</summary>
public sealed class Release(Action undo) : IDisposable
{
    private Action? undo = undo;

    public void Dispose() => Interlocked.Exchange(ref undo, null)?.Invoke();
}
