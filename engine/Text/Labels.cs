namespace Nightlore.Engine;

/// <summary>All labels that are shown now. Refreshes them when fonts or the theme change, and reports changed texts once per frame.</summary>
public sealed class Labels
{
    private const int MostFormats = 1024;

    private readonly Host host;
    private readonly HashSet<Label> shown = [];
    private readonly Dictionary<LabelLook, TextFormat> formats = [];
    private readonly List<Label> changed = [];
    private readonly List<Label> telling = [];

    public Labels(Host host)
    {
        this.host = host;
        _ = host.Part<CanvasScheduler>();
        host.On(FrameStep.Layout, TellChanges);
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
        Note(label);
    }

    internal void Remove(Label label) => shown.Remove(label);

    internal void Note(Label label)
    {
        if (label.IsNoted)
            return;
        label.IsNoted = true;
        changed.Add(label);
    }

    internal void Tell(Label label) => TextChanged?.Invoke(label);

    internal TextFormat FormatFor(in LabelLook look)
    {
        if (formats.TryGetValue(look, out var format))
            return format;
        if (formats.Count >= MostFormats)
            formats.Clear();
        format = look.ToFormat(host.Part<Theme>().Text(look.Style));
        formats.Add(look, format);
        return format;
    }

    private void RefreshAll()
    {
        foreach (var label in shown)
            label.Refresh();
    }

    private void TellChanges()
    {
        if (changed.Count == 0)
            return;
        telling.AddRange(changed);
        changed.Clear();
        foreach (var label in telling)
        {
            label.IsNoted = false;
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
        telling.Clear();
    }
}
