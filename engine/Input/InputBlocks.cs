namespace Nightlore.Engine;

/// <summary>Names that block all input. A block lasts until its owner disposes it; taps made meanwhile are dropped, not queued.</summary>
public sealed class InputBlocks
{
    private readonly List<string> holders = [];

    public event Action? Changed;

    public IReadOnlyList<string> Holders => holders;
    public bool IsBlocked => holders.Count > 0;

    public IDisposable Block(string holder)
    {
        Set(holder, true);
        return new Release(() => Set(holder, false));
    }

    /// <summary>Blocks are counted: a name that was blocked twice must be released twice.</summary>
    public void Set(string holder, bool blocked)
    {
        if (blocked)
            holders.Add(holder);
        else
            holders.Remove(holder);
        Changed?.Invoke();
    }
}
