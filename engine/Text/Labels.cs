namespace Nightlore.Engine;

/// <summary>All labels that are shown now. Refreshes them when fonts or the theme change, and reports changed texts once per frame.</summary>
public sealed class Labels
{
    private const int MaxFormats = 1024;

    private readonly Host host;
    private readonly HashSet<Label> shown = [];
    private readonly Dictionary<LabelFormatKey, TextFormat> formats = [];
    private readonly List<Label> changed = [];
    private readonly List<Label> notifying = [];

    public Labels(Host host)
    {
        this.host = host;
        _ = host.Part<CanvasScheduler>();
        host.On(FrameStep.Layout, NotifyChanges);
        host.Part<FontLibrary>().Changed += RefreshAll;
        host.Part<Theme>().Changed += () =>
        {
            formats.Clear();
            RefreshAll();
        };
    }

    /// <summary>Raised when a label's characters changed or got new places, after the layout and before drawing.</summary>
    public event Action<Label>? TextChanged;

    internal void Add(Label label)
    {
        shown.Add(label);
        MarkChanged(label);
    }

    internal void Remove(Label label) => shown.Remove(label);

    internal void MarkChanged(Label label)
    {
        if (label.IsMarkedChanged)
            return;
        label.IsMarkedChanged = true;
        changed.Add(label);
    }

    internal void Tell(Label label) => TextChanged?.Invoke(label);

    internal TextFormat FormatFor(in LabelFormatKey key)
    {
        if (formats.TryGetValue(key, out var format))
            return format;
        if (formats.Count >= MaxFormats)
            formats.Clear();
        format = key.ToFormat(host.Part<Theme>().Text(key.Style));
        formats.Add(key, format);
        return format;
    }

    private void RefreshAll()
    {
        foreach (var label in shown)
            label.Refresh();
    }

    private void NotifyChanges()
    {
        if (changed.Count == 0)
            return;
        notifying.AddRange(changed);
        changed.Clear();
        foreach (var label in notifying)
        {
            label.IsMarkedChanged = false;
            try
            {
                if (label.IsRunning)
                    label.Settle();
            }
            catch (Exception e)
            {
                Log.Exception(e, $"Laying out {label}");
            }
        }
        notifying.Clear();
    }
}
