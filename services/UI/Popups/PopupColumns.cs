using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Two screens side by side, where the window has room: one that shows a thing of a list (<see cref="BesideList"/>) stands to the right of the list, and so do
/// the screens that it leads to. A press on another thing in the list shows that one instead.
/// </summary>
internal sealed class PopupColumns(PopupStack stack, Host host)
{
    private const float Gap = 24;

    /// <summary>Width of a box with its shadow.</summary>
    private const float BoxWidth = 912;

    /// <summary>Distance from the middle of the window to the middle of a column, where two columns fill the window.</summary>
    private const float ColumnWay = (GameScreen.Width + Gap) / 2;

    /// <summary>The place of each view that ever left the middle of the window, and its movement there.</summary>
    private readonly Dictionary<IVisualPopupFactoryState, (float Place, Tween? Way)> places = [];
    private PopupStackEntry? besideList;

    /// <summary>The last two columns are one again, and the former list is back in the middle.</summary>
    public event Action? Closed;

    /// <summary>The screen on the left; also while it returns to the middle.</summary>
    public PopupStackEntry? List { get; private set; }

    /// <summary>The screen on the left, while another one stands to its right.</summary>
    public PopupStackEntry? ListInUse => besideList is null ? null : List;

    /// <summary>The lowest screen on the right.</summary>
    public PopupStackEntry? BesideList => besideList;

    /// <summary>Distances from the middle of the window to the middles of the first and the last column; a box beside a list is no column.</summary>
    public (float First, float Last) Middles
    {
        get
        {
            if (besideList?.Popup.Live() is not { } beside || List?.Popup.Live() is not { } first)
                return default;
            return (FindPlace(first), beside.SceneObject.GetComponent<BesideList>() is { IsBox: true } ? FindPlace(first) : FindPlace(beside));
        }
    }

    /// <summary>Distance from the middle of the window to the middle of a view, once that has arrived there.</summary>
    public float FindPlace(IVisualCanvasBase view) => view is IVisualPopupFactoryState state ? places.GetValueOrDefault(state).Place : 0;

    public bool StandsBesideList(PopupStackEntry entry) => entry.Popup.Live() is { } view && FindPlace(view) > 0;

    /// <summary>Moves every view to its column.</summary>
    /// <param name="entries">The stack from the bottom.</param>
    /// <param name="bar">The navigation bar belongs to the list.</param>
    /// <returns>False where there are no columns, and were none.</returns>
    public bool Arrange(List<PopupStackEntry> entries, IVisualCanvasBase? bar)
    {
        var staying = entries.FindAll(x => !stack.IsLeaving(x));
        var first = FindBesideList(staying);
        if (first is null && besideList is null)
            return false;
        foreach (var gone in places.Keys.Where(static x => x.IsNullEngineObj()).ToArray())
            places.Remove(gone);
        var at = first is null ? staying.Count + 1 : staying.IndexOf(first);
        foreach (var entry in staying)
            entry.Popup.Live()?.SceneObject.GetComponent<BesideList>()?.List = ReferenceEquals(entry, first) ? staying[at - 1].Popup : null;
        besideList = first;
        if (first is null)
            CloseLaterAsync().Forget();
        else
            List = staying[at - 1];
        // What opens above a screen that takes the whole window, such as a fight, stands in its middle.
        var end = staying.FindIndex(Math.Min(at, staying.Count), FillsWindow) is >= 0 and var filling ? filling : staying.Count;
        var (left, right) = first is null ? (0, 0) : FindColumns(first, staying.GetRange(0, end));
        MoveTo(bar, left, moves: true);
        for (var i = 0; i < staying.Count; i++)
        {
            if (staying[i].Popup.Live() is { } view)
                MoveTo(view, i == at - 1 ? left : i >= at && i < end ? right : 0, moves: staying[i].Stands);
        }
        return true;
    }

    /// <summary>
    /// The list whose settings the navigation bar follows while another screen stands beside it; none when that screen takes the whole window.
    /// </summary>
    public IVisualCanvasBase? FindListWithBar(IVisualCanvasBase popup)
    {
        var entries = stack.Entries.Reverse().Where(x => !stack.IsLeaving(x)).ToList();
        if (FindBesideList(entries) is not { } first || HasWish(popup) && !entries.Exists(x => ReferenceEquals(x.Popup, popup)))
            return null;
        var decides = entries.FindLast(x => x.Popup.Live() is { } view && HasWish(view));
        return decides is null || !FillsWindow(decides) ? entries[entries.IndexOf(first) - 1].Popup : null;

        static bool HasWish(IVisualCanvasBase view) =>
            PopupStack.FindNavAttachmentSettings(view, out var settings) && settings.HideNavBar != BooleanStack.Inherit;
    }

    /// <summary>The list, if what stands beside it has to make room for another screen.</summary>
    /// <param name="wanted">The screen that is about to open.</param>
    public IVisualCanvasBase? FindListToClear(PopupAssetReferenceSetting wanted)
    {
        if (besideList is not { } shown || List?.Popup.Live() is not { } below || stack.IsLeaving(shown))
            return null;
        var isFromList = host.Part<EventSystem>().Selected is { } pressed && pressed.Transform.IsChildOf(below.SceneObject.Transform);
        return isFromList || ReferenceEquals(stack.Top, shown) && ReferenceEquals(shown.Setting, wanted) ? below : null;
    }

    /// <summary>The lowest entry that stands beside a list; null in a narrow window.</summary>
    private PopupStackEntry? FindBesideList(List<PopupStackEntry> entries)
    {
        if (host.Part<GameScreen>().Room < ColumnWay)
            return null;
        for (var i = 1; i < entries.Count; i++)
        {
            if (entries[i].Popup.Live()?.SceneObject.GetComponent<BesideList>() is not null && IsColumn(entries[i - 1]))
                return entries[i];
        }
        return null;
    }

    /// <summary>A screen that takes the whole window has no room beside it.</summary>
    private static bool IsColumn(PopupStackEntry entry) => entry.Popup.Live() is { } view && view.SceneObject.GetComponent<TakesWindow>() is null;

    /// <summary>False for a box: it only dims the window, and opens in the column that asks.</summary>
    private static bool FillsWindow(PopupStackEntry entry) => entry.Popup.Live()?.SceneObject.GetComponent<TakesWindow>() is { OnlyDims: false };

    /// <summary>
    /// Distances from the middle of the window to the middle of the list, and of what stands beside it. The list stays in the middle as long as there is room,
    /// so that the next thing to press doesn't move.
    /// </summary>
    private (float List, float Beside) FindColumns(PopupStackEntry first, List<PopupStackEntry> entries)
    {
        var isBox = first.Popup.Live()?.SceneObject.GetComponent<BesideList>() is { IsBox: true }
            && !entries.Exists(x => entries.IndexOf(x) > entries.IndexOf(first) && IsColumn(x));
        var width = isBox ? BoxWidth : GameScreen.Width;
        var way = (GameScreen.Width + width) / 2 + Gap;
        return host.Part<GameScreen>().Room >= width + Gap ? (0, ToPixels(way)) : (-ToPixels(ColumnWay), ToPixels(ColumnWay));
    }

    /// <summary>Puts the sides of a column between two pixels: elsewhere, the views below would shine through the edge.</summary>
    private float ToPixels(float way)
    {
        var scale = host.Part<GameScreen>().PixelsPerUnit;
        return MathF.Round(way * scale) / scale;
    }

    /// <summary>The screens below stay hidden until the list is back in the middle and covers them.</summary>
    private async Task CloseLaterAsync()
    {
        await Wait.Seconds(PopupFactory.EnterSeconds, host.ExitToken);
        if (besideList is not null)
            return;
        List = null;
        Closed?.Invoke();
    }

    private void MoveTo(IVisualCanvasBase? shown, float place, bool moves)
    {
        if (shown.Live() is not IVisualPopupFactoryState view || places.GetValueOrDefault(view).Place == place)
            return;
        places.GetValueOrDefault(view).Way?.Cancel();
        var way = moves ? Tween.Value(shown!.SceneObject, view.Aside, place, PopupFactory.EnterSeconds, x => view.Aside = x).Ease("OutCubic") : null;
        if (!moves)
            view.Aside = place;
        places[view] = (place, way);
    }
}
