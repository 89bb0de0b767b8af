using System.Diagnostics.CodeAnalysis;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The open screens and popups, and what their templates ask of the navigation bar and of the screens below.</summary>
internal sealed class PopupStack(Host host)
{
    /// <summary>Top first.</summary>
    public Stack<PopupStackEntry> Entries { get; } = [];

    /// <summary>Popups that stay above the stack.</summary>
    public List<PopupStackEntry> Pinned { get; } = [];

    /// <summary>Closed popups that haven't faded out yet.</summary>
    public List<PopupStackEntry> QueuedForExit { get; } = [];

    public PopupStackEntry? Top => Entries.TryPeek(out var top) ? top : null;

    public void QueueForExit(PopupStackEntry? entry)
    {
        if (entry is not null && !QueuedForExit.Contains(entry))
            QueuedForExit.Add(entry);
    }

    public void Remove(PopupStackEntry entry)
    {
        if (!Entries.Contains(entry))
            return;
        var above = host.Lists.Take<PopupStackEntry>();
        while (Entries.Pop() is var top && !ReferenceEquals(top, entry))
            above.Add(top);
        for (var i = above.Count - 1; i >= 0; i--)
            Entries.Push(above[i]);
        host.Lists.Give(above);
    }

    /// <summary>Open, and not closing.</summary>
    public bool IsListed(PopupStackEntry entry) => !entry.IsGone && !QueuedForExit.Contains(entry) && (Entries.Contains(entry) || Pinned.Contains(entry));

    public bool IsLeaving(PopupStackEntry entry) => IsMarked(entry) || QueuedForExit.Contains(entry);

    public static bool IsMarked(PopupStackEntry entry) => entry.Popup is IVisualPopupFactoryState { MarkedByPopupFactoryForExit: true };

    /// <summary>The highest view that isn't closing. One that closes inside the stack keeps its place until it is gone, and may come out on top.</summary>
    public IVisualCanvasBase? FindTopThatStays()
    {
        foreach (var entry in Entries)
        {
            if (!IsLeaving(entry))
                return entry.Popup.Live();
        }
        return null;
    }

    /// <summary>The nearest settings from the view's content up to the view itself.</summary>
    public static bool FindNavAttachmentSettings(IVisualCanvasBase popup, [NotNullWhen(true)] out NavigationBarAttachmentSettings? settings)
    {
        settings = null;
        var end = popup.Transform.Parent;
        for (var at = popup.RootCanvasGroup.Live()?.Transform ?? popup.Transform; at is not null && at != end && settings is null; at = at.Parent)
            settings = at.SceneObject.GetComponent<NavigationBarAttachmentSettings>();
        return settings is not null;
    }

    /// <summary>What the view's own settings say; if they inherit, those of the highest view that decides.</summary>
    public BooleanStack FindBooleanInStack(
        IVisualCanvasBase popup, Func<NavigationBarAttachmentSettings, IVisualCanvasBase, BooleanStack> predicate, BooleanStack defaultValue = BooleanStack.Off)
    {
        if (FindNavAttachmentSettings(popup, out var own) && predicate(own, popup) is not BooleanStack.Inherit and var wish)
            return wish;
        foreach (var entry in Entries)
        {
            if (entry.Popup.Live() is { } view && !ReferenceEquals(view, popup) && !IsMarked(entry) && FindNavAttachmentSettings(view, out var found)
                && predicate(found, view) is not BooleanStack.Inherit and var inherited)
                return inherited;
        }
        return defaultValue;
    }
}
