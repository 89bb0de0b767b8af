namespace Brindle;

/// <summary>Provides tokens for tasks of which only the latest counts: each new token cancels the one before.</summary>
public sealed class LatestTask
{
    private CancellationTokenSource? source;

    public CancellationToken Begin(CancellationToken ownerGone)
    {
        Cancel();
        source = CancellationTokenSource.CreateLinkedTokenSource(ownerGone);
        return source.Token;
    }

    public void Cancel()
    {
        source?.Cancel();
        source?.Dispose();
        source = null;
    }
}
