namespace Nightlore.Engine;

/// <summary>Texts with several variables wait until all of them are set, and are then made once.</summary>
public sealed class TextUpdates
{
    private readonly List<LocalizedString> waiting = [];
    private int depth;

    /// <summary>Holds texts back until the result is disposed; batches may lie in each other.</summary>
    public Batch Begin()
    {
        depth++;
        return new(this);
    }

    /// <summary>False when nothing is held back now.</summary>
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
