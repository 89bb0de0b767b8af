namespace Nightlore;

/// <summary>Of what a widget loads or fades only the last counts: beginning a new one gives up the one before.</summary>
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
