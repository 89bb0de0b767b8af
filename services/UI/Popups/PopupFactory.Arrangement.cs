using Autofac;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>How views stand above and beside each other, and with the navigation bar.</summary>
public sealed partial class PopupFactory
{
    /// <summary>The step between the orders of neighbouring views.</summary>
    public const int SortOrderScalor = 10;

    private readonly PopupNavigationBar navigationBar;
    private readonly PopupColumns columns;
    private readonly PopupSorting sorting;

    /// <summary>A view's settings were applied to the navigation bar.</summary>
    public Action? OnChangeViewState { get; set; }

    /// <summary>Gets the highest order so far, before the pinned popups have theirs; returns the highest one with its own.</summary>
    public Func<int, int>? OnStackOrderUpdatedBeforePinnedPopups { get => sorting.BeforePinnedPopups; set => sorting.BeforePinnedPopups = value; }
    public Func<int, int>? OnStackOrderUpdatedAfterPinnedPopups { get => sorting.AfterPinnedPopups; set => sorting.AfterPinnedPopups = value; }
    public int HighestSortingOrder { get => sorting.HighestSortingOrder; set => sorting.HighestSortingOrder = value; }

    /// <summary>The screen that has another one beside it.</summary>
    public IPopupCreationSettings? ListInUse => columns.ListInUse?.Setting;
    public IVisualCanvasBase? ListPopup => columns.ListInUse?.Popup.Live();

    /// <summary>Distances from the middle of the window to the middles of the first and the last column.</summary>
    public (float First, float Last) Columns => columns.Middles;

    /// <summary>Distance from the middle of the window to the middle of a view, once that has arrived there.</summary>
    public float FindPlace(IVisualCanvasBase view) => columns.FindPlace(view);

    public IVisualNavigationBar? GetVisualNavigationBar() => navigationBar.View.Live();

    public void SetNavBarActive(bool active) => navigationBar.SetActive(active);

    /// <summary>Hides every other view of the stack, or shows it again.</summary>
    public void HideBelowViews(IVisualCanvasBase popup, bool entering)
    {
        foreach (var entry in stack.Entries)
        {
            if (!ReferenceEquals(entry.Popup, popup))
                PopupSorting.SetHidden(entry.Popup, entering);
        }
    }

    public List<(IVisualCanvasBase View, bool IsHidden)> SaveBelowViewStatus(IVisualCanvasBase popup, bool entering) =>
        [.. stack.Entries.Select(x => x.Popup.Live()).OfType<IVisualCanvasBase>()
            .Where(x => !ReferenceEquals(x, popup) && x.RootCanvasGroup != null).Select(x => (x, x.RootCanvasGroup!.Alpha == 0))];

    public void RestoreBelowViewStatus(List<(IVisualCanvasBase View, bool IsHidden)> savedStatus)
    {
        foreach (var (view, isHidden) in savedStatus)
            PopupSorting.SetHidden(view, isHidden);
    }

    internal PopupScope CreateLastingScope<T>() => CreateNewScope(typeof(T), host.Scenes.Create($"{typeof(T).Name} by {Tag}"));

    /// <summary>A view that is no popup: it stays, whatever opens and closes.</summary>
    internal async Task<T> CreateLastingViewAsync<T>(PopupAssetReferenceSetting setting, PopupScope popupScope) where T : Component
    {
        var template = await assetCatalogService.LoadAsset<SceneObject>(setting.AssetReference).WaitAsync();
        if (popupScope == null)
            throw new OperationCanceledException($"The game restarted while '{setting.Name}' was loading.");
        var view = template is null ? null : popupScope.Container.Resolve<InjectableInstantiator>().Builder(template).UseTemplateName().InstantiateAs<T>();
        if (view == null)
        {
            popupScope.SceneObject.Destroy();
            throw new InvalidOperationException($"The template '{setting.Address}' gives no {typeof(T).Name}.");
        }
        popupScope.SceneObject.Scene!.Add(view.SceneObject);
        return view;
    }

    private void ChangeViewStateAndNavBar(IVisualCanvasBase popup)
    {
        navigationBar.Follow(columns.FindListWithBar(popup) ?? popup, popup);
        OnChangeViewState?.Invoke();
    }

    /// <summary>The window has another size: screens may stand beside each other now, or no longer.</summary>
    private void ArrangeColumnsAnew()
    {
        var former = columns.BesideList;
        sorting.UpdateStackSortOrder();
        if (ReferenceEquals(former, columns.BesideList))
            return;
        ApplyStateOfTop();
        if (columns is { BesideList: null, List.Popup: { } list })
            LeaveAsync(list).Forget();
    }

    /// <summary>
    /// In a window that has become narrow, what stood beside the list covers it, and the bar. Whoever was there by keys,
    /// or typed there, goes on in what is seen.
    /// </summary>
    private async Task LeaveAsync(IVisualCanvasBase list)
    {
        await Wait.Seconds(EnterSeconds, host.ExitToken);
        var events = host.Part<EventSystem>();
        if (isDisposed || columns.BesideList is not null || ReferenceEquals(GetCurrentPopup(), list) || !IsPlaceIn(list) && !IsPlaceIn(navigationBar.View))
            return;
        events.Selected = null;
        events.Focus.LookForPlace();

        bool IsPlaceIn(IVisualCanvasBase? view) => view.Live() is { } at && events.Selected?.Transform.IsChildOf(at.SceneObject.Transform) == true;
    }

    private void HandleColumnsClosed()
    {
        if (!isDisposed)
            sorting.UpdateHiddenViews();
    }

    private async Task MakeRoomBesideListAsync(PopupAssetReferenceSetting wanted)
    {
        if (columns.FindListToClear(wanted) is { } list)
            await CloseEveryPopupUntil(x => ReferenceEquals(x.Popup, list));
    }
}
