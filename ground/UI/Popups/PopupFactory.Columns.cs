using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Where a window has room for two screens, one that shows a thing of a list stands beside the list (<see cref="BesideList"/>), and so do the screens
/// that it leads to. Whoever presses something else in the list sees that instead.
/// </summary>
public sealed partial class PopupFactory
{
    private const float Gap = 24;

    /// <summary>Of a box with its shadow.</summary>
    private const float BoxWidth = 912;

    /// <summary>From the middle of the window to the middle of a column, where two of them fill it.</summary>
    private const float ColumnWay = (GameScreen.Width + Gap) / 2;

    /// <summary>Where views stand that ever left the middle, and how they get there.</summary>
    private readonly Dictionary<IVisualPopupFactoryState, (float Place, Tween? Way)> places = [];
    private PopupStackEntry? besideList;
    private PopupStackEntry? list;

    /// <summary>The screen that has something beside it.</summary>
    public IPopupCreationSettings? ListInUse => besideList is null ? null : list?.Setting;
    public IVisualCanvasBase? ListPopup => besideList is null ? null : list?.Popup.Live();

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

    /// <summary>What takes the whole window has no place beside it.</summary>
    private static bool IsColumn(PopupStackEntry entry) => entry.Popup.Live() is { } view && view.SceneObject.GetComponent<TakesWindow>() is null;

    /// <summary>A box only dims the window, and asks in the column from which it came.</summary>
    private static bool FillsWindow(PopupStackEntry entry) => entry.Popup.Live()?.SceneObject.GetComponent<TakesWindow>() is { OnlyDims: false };

    /// <summary>
    /// From the middle of the window to the middle of the list, and of what stands beside it. As long as there is room, the list stays where it is,
    /// so that whatever one wants to press next is still there.
    /// </summary>
    private (float List, float Beside) FindColumns(PopupStackEntry first, List<PopupStackEntry> entries)
    {
        var isBox = first.Popup.Live()?.SceneObject.GetComponent<BesideList>() is { IsBox: true } && !entries.Exists(x => entries.IndexOf(x) > entries.IndexOf(first) && IsColumn(x));
        var width = isBox ? BoxWidth : GameScreen.Width;
        var way = (GameScreen.Width + width) / 2 + Gap;
        return host.Part<GameScreen>().Room >= width + Gap ? (0, ToPixels(way)) : (-ToPixels(ColumnWay), ToPixels(ColumnWay));
    }

    /// <summary>The sides of a column lie between two pixels, or what is below it would shine through there.</summary>
    private float ToPixels(float way)
    {
        var scale = host.Part<GameScreen>().PixelsPerUnit;
        return MathF.Round(way * scale) / scale;
    }

    /// <param name="entries">From the bottom.</param>
    private void ArrangeColumns(List<PopupStackEntry> entries)
    {
        var staying = entries.FindAll(x => !IsLeaving(x));
        var first = FindBesideList(staying);
        if (first is null && besideList is null)
            return;
        foreach (var gone in places.Keys.Where(static x => x.IsNullEngineObj()).ToArray())
            places.Remove(gone);
        var at = first is null ? staying.Count + 1 : staying.IndexOf(first);
        foreach (var entry in staying)
            entry.Popup.Live()?.SceneObject.GetComponent<BesideList>()?.List = ReferenceEquals(entry, first) ? staying[at - 1].Popup : null;
        besideList = first;
        if (first is null)
            BringBackBelowAsync().Forget();
        else
            list = staying[at - 1];
        var (left, right) = first is null ? (0, 0) : FindColumns(first, staying);
        // The bar belongs to the list.
        MoveTo(navBarView, left, moves: true);
        for (var i = 0; i < staying.Count; i++)
        {
            if (staying[i].Popup.Live() is { } view)
                MoveTo(view, i == at - 1 ? left : i >= at && !FillsWindow(staying[i]) ? right : 0, moves: staying[i].Stands);
        }
        UpdateHiddenViews();
    }

    /// <summary>What lies below a list would be seen beside it until it is back in its place.</summary>
    private async Task BringBackBelowAsync()
    {
        await Wait.Seconds(EnterSeconds, host.ExitToken);
        if (besideList is not null || isDisposed)
            return;
        list = null;
        UpdateHiddenViews();
    }

    /// <summary>From the middle of the window to the middle of a view, once that has arrived there.</summary>
    public float FindPlace(IVisualCanvasBase view) => view is IVisualPopupFactoryState state ? places.GetValueOrDefault(state).Place : 0;

    /// <summary>From the middle of the window to the middles of the first and the last column; a box beside a list is none.</summary>
    public (float First, float Last) Columns
    {
        get
        {
            if (besideList?.Popup.Live() is not { } beside || list?.Popup.Live() is not { } first)
                return default;
            return (FindPlace(first), beside.SceneObject.GetComponent<BesideList>() is { IsBox: true } ? FindPlace(first) : FindPlace(beside));
        }
    }

    private bool StandsBesideList(PopupStackEntry entry) => entry.Popup.Live() is { } view && FindPlace(view) > 0;

    private void MoveTo(IVisualCanvasBase? shown, float place, bool moves)
    {
        if (shown.Live() is not IVisualPopupFactoryState view || places.GetValueOrDefault(view).Place == place)
            return;
        places.GetValueOrDefault(view).Way?.Cancel();
        var way = moves ? Tween.Value(shown!.SceneObject, view.Aside, place, EnterSeconds, x => view.Aside = x).Ease("OutCubic") : null;
        if (!moves)
            view.Aside = place;
        places[view] = (place, way);
    }

    private void ArrangeColumnsAnew()
    {
        var former = besideList;
        UpdateStackSortOrder();
        if (!ReferenceEquals(former, besideList))
            ApplyStateOfTop();
    }

    /// <summary>The bar stays below a list, whatever stands beside it; but not below what takes the whole window.</summary>
    private IVisualCanvasBase? FindListWithBar(IVisualCanvasBase popup)
    {
        var entries = popupStack.Reverse().Where(x => !IsLeaving(x)).ToList();
        if (FindBesideList(entries) is not { } first || HasWish(popup) && !entries.Exists(x => ReferenceEquals(x.Popup, popup)))
            return null;
        var decides = entries.FindLast(x => x.Popup.Live() is { } view && HasWish(view));
        return decides is null || ReferenceEquals(decides, first) || IsColumn(decides) ? entries[entries.IndexOf(first) - 1].Popup : null;

        static bool HasWish(IVisualCanvasBase view) => FindNavAttachmentSettings(view, out var settings) && settings.HideNavBar != BooleanStack.Inherit;
    }

    /// <summary>A press in the list asks for something else in place of what stands beside it.</summary>
    private async Task MakeRoomBesideListAsync(PopupAssetReferenceSetting wanted)
    {
        if (besideList is not { } shown || list?.Popup.Live() is not { } below || IsLeaving(shown))
            return;
        var isFromList = host.Part<EventSystem>().Selected is { } pressed && pressed.Transform.IsChildOf(below.SceneObject.Transform);
        if (isFromList || popupStack.TryPeek(out var top) && ReferenceEquals(top, shown) && ReferenceEquals(shown.Setting, wanted))
            await CloseEveryPopupUntil(x => ReferenceEquals(x.Popup, below));
    }
}
