namespace Nightlore.Engine;

/// <summary>Undoes something when it is disposed for the first time.</summary>
public sealed class Release(Action undo) : IDisposable
{
    private Action? undo = undo;

    public void Dispose() => Interlocked.Exchange(ref undo, null)?.Invoke();
}
