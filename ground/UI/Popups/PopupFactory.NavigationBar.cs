using System.Diagnostics.CodeAnalysis;
using Autofac;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class PopupFactory
{
    private const float NavBarFadeSeconds = 0.2f;

    private NavBarCanvasView? navBarView;
    private PopupScope? navBarPopupScope;
    private Task? navBarCreation;

    public IVisualNavigationBar? GetVisualNavigationBar() => navBarView.Live();

    public void SetNavBarActive(bool active) => navBarView.Live()?.ShowOrHide(active, NavBarFadeSeconds);

    public void SetNavBarAlpha(float alpha)
    {
        if (navBarView is not null)
            SetAlpha(navBarView, alpha);
    }

    public void SetNavBarOverrideDepth(int depth)
    {
        if (navBarView != null)
            navBarView.OverrideStackDepth = depth;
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

    private void ChangeViewStateAndNavBar(IVisualCanvasBase popup)
    {
        var owner = FindListWithBar(popup) ?? popup;
        SetNavBarOverrideDepth(FindBooleanInStack(owner, static (x, _) => x.ForceDisplayBaseButtons) == BooleanStack.On ? 0 : -1);
        SetNavBarActive(FindBooleanInStack(owner, static (x, _) => x.HideNavBar) != BooleanStack.On);
        ApplyNavBarHeightOverrideForSafeAreaView(popup);
        OnChangeViewState?.Invoke();
    }

    private void ApplyNavBarHeightOverrideForSafeAreaView(IVisualCanvasBase popup)
    {
        if (navBarView == null || !FindNavAttachmentSettings(popup, out var settings) || !settings.HasOverrideSafeArea
            || FindBooleanInStack(popup, static (x, _) => x.HideNavBar) == BooleanStack.On
            || FindBooleanInStack(popup, static (x, _) => x.OverlayAboveNavBar) == BooleanStack.On)
            return;
        foreach (var area in settings.OverrideSafeAreaWithNavHeightOthers)
            area.SetBottomMinimumMarginOverride(navBarView.NavHeight);
        settings.OverrideSafeAreaWithNavHeight.Live()?.SetBottomMinimumMarginOverride(navBarView.NavHeight);
    }

    /// <summary>Makes the bar for the first screen that wants it. A game without a bar can still be played.</summary>
    private async Task InitializeNavBarAndOtherViewsIfNeeded()
    {
        if (navBarView != null || GetCurrentEntry() is not { } top || top.Setting.Name == "Loading")
            return;
        if ((await top.PopupOperation.WaitAsync())?.GetComponent<IVisualCanvasBase>() is { } template
            && FindBooleanInStack(template, static (x, _) => x.HideNavBar) != BooleanStack.On)
            await (navBarCreation ??= Logged(CreateNavBarAsync()));
    }

    private async Task CreateNavBarAsync()
    {
        if (!TryGetPopupSettingByAddressOrType(settings.NavigationSettings.NavigationBar, out PopupAssetReferenceSetting? setting))
            throw new InvalidOperationException($"No nav bar found with settings type:{typeof(NavBarCanvasView)}");
        navBarPopupScope = CreateNewScope(typeof(NavBarCanvasView), host.Scenes.Create($"{nameof(NavBarCanvasView)} by {Tag}"));
        navBarView = await CreateLastingViewAsync<NavBarCanvasView>(setting, navBarPopupScope);
        navBarView.StartWithShowOrHide(false);
        navBarView.ShowOrHide(true, NavBarFadeSeconds);
    }

    /// <summary>A view that is no popup: it stays whatever opens and closes.</summary>
    private async Task<T> CreateLastingViewAsync<T>(PopupAssetReferenceSetting setting, PopupScope popupScope) where T : Component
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
}
