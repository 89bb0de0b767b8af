using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Remembers where the ring was. The button is found again on a screen that was built anew, and in a list by the row's item,
/// though the row may have moved and have another button now.
/// </summary>
internal sealed class PlaceByKeys
{
    private readonly SceneObject item;

    /// <summary>The names from the screen, or from the row, down to it; and which one of that name.</summary>
    private readonly (string Name, int Nth)[] way;
    private readonly (string Name, int Nth)[] list = [];
    private readonly object? row;

    /// <summary>
    /// The way to the row's button or sign that is marked as the list's beginning,
    /// as that of the next unread episode is. Once it was used, the next row has it.
    /// </summary>
    private readonly (string Name, int Nth)[]? first;

    public PlaceByKeys(SceneObject item, SceneObject screen)
    {
        this.item = item;
        for (var at = item.Transform; at.Parent is { } around && at != screen.Transform; at = around)
        {
            if (around.SceneObject.GetComponent<VirtualLayout>()?.KeyAround(item) is not { } key)
                continue;
            (row, list, way) = (key, WayTo(around, screen.Transform), WayTo(item.Transform, at));
            first = at.SceneObject.GetComponentsInChildren<FirstByTab>().Find(IsSeen) is { } mark ? WayTo(mark.Transform, at) : null;
            return;
        }
        way = WayTo(item.Transform, screen.Transform);
    }

    /// <summary>Null if the button can't be reached now, unless it is on a bar that is still fading in.</summary>
    public SceneObject? Find(SceneObject screen, List<Selectable> reachable)
    {
        if (row is null)
            return Reached(item.Live() ?? Follow(screen.Transform, way));
        var rows = Follow(screen.Transform, list)?.GetComponent<VirtualLayout>();
        if (rows?.FindCell(row) is not { } cell)
            return null;
        var used = first is null ? null : Follow(cell, first);
        if (used is not null && !IsSeen(used) && rows.FindCell(row, after: 1) is { } next)
            return Follow(next, first!) is { } button && IsSeen(button) && button.GetComponent<Selectable>() is not null
                ? button
                : next.SceneObject.GetComponentInChildren<Selectable>()?.SceneObject;
        // The mark may be a sign on the row, which can't be pressed: the ring waits a moment for it to disappear.
        if (way.Length == 0 && used is not null && IsSeen(used) && used.GetComponent<Selectable>() is null)
            return used;
        // The row itself does the same as this button. The list may learn only now that it was used; then the button disappears, and the ring goes on.
        return Reached(way.Length == 0 && used is not null ? used : Follow(cell, way)) ?? reachable.Find(x => x.Transform.IsChildOf(cell))?.SceneObject;

        SceneObject? Reached(SceneObject? found) =>
            reachable.Exists(x => ReferenceEquals(x.SceneObject, found)) || found?.GetComponentInParent<BesideScreens>() is not null ? found : null;
    }

    private static bool IsSeen(FirstByTab mark) => mark.IsRunning && IsSeen(mark.SceneObject);

    private static bool IsSeen(SceneObject item) => item.ActiveInHierarchy && item.GetComponent<CanvasGroup>() is not { Alpha: 0 };

    private static (string Name, int Nth)[] WayTo(Transform item, Transform from)
    {
        var way = new List<(string, int)>();
        for (var at = item; at != from && at.Parent is { } around; at = around)
            way.Insert(0, (at.Name, Named(around, at.Name).TakeWhile(x => x != at).Count()));
        return [.. way];
    }

    private static IEnumerable<Transform> Named(Transform parent, string name) => parent.Children.Where(x => x.Name == name);

    private static SceneObject? Follow(Transform from, (string Name, int Nth)[] way)
    {
        var at = from;
        foreach (var (name, nth) in way)
        {
            if (Named(at, name).ElementAtOrDefault(nth) is not { } next)
                return null;
            at = next;
        }
        return at.SceneObject;
    }
}
