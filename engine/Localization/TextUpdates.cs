namespace Nightlore.Engine;

/// <summary>Delays texts with several variables until all of them are set, so that each text is built only once.</summary>
public sealed class TextUpdates
{
    private readonly List<LocalizedString> waiting = [];
    private int depth;

    /// <summary>Delays texts until the result is disposed; batches may be nested.</summary>
    public Batch Begin()
    {
        depth++;
        return new(this);
    }

    /// <summary>Delays a text until the batch ends. Returns false if there is no batch now.</summary>
    internal bool Hold(LocalizedString text)
    {
        if (depth == 0)
            return false;
        if (!waiting.Contains(text))
            waiting.Add(text);
        return true;
    }

    private void End()
    {
        if (--depth > 0 || waiting.Count == 0)
            return;
        var texts = waiting.ToArray();
        waiting.Clear();
        foreach (var text in texts)
            text.RefreshString();
    }

    public readonly struct Batch(TextUpdates updates) : IDisposable
    {
        public void Dispose() => updates.End();
    }
}
