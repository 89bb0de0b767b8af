/*
 * Creates the navigation bar once and fits it to the popup in front. ChangeViewStateAndNavBar
 * reads flags from the popup stack and sets the bar's depth, its visibility and the bottom margins
 * of safe areas. Until the bar has been made, those steps do nothing.
 */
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
    /// <summary>
    /// Set when making the bar has failed, so that later screens don't try again.
    /// </summary>
    private bool isNavBarMissing;

    public IVisualNavigationBar? GetVisualNavigationBar() => navBarView.Live();

    public void SetNavBarActive(bool active) => navBarView.Live()?.ShowOrHide(active, NavBarFadeSeconds);

    public void SetNavBarOverrideDepth(int depth)
    {
        if (navBarView != null)
            navBarView.OverrideStackDepth = depth;
    }

    /// <summary>The nearest settings from the view's content up to the view itself.</summary>
    public static bool FindNavAttachmentSettings(IVisualCanvasBase popup, [NotNullWhen(true)] out NavigationBarAttachmentSettings? settings)
    {
        settings = null;
        // The walk stops before the popup's parent, so the popup itself is still searched but
        // nothing outside it. It starts at the root canvas group if that is alive, and the first
        // settings found on the way up win.
        var end = popup.Transform.Parent;
        for (var at = popup.RootCanvasGroup.Live()?.Transform ?? popup.Transform; at is not null && at != end && settings is null; at = at.Parent)
            settings = at.SceneObject.GetComponent<NavigationBarAttachmentSettings>();
        return settings is not null;
    }

    private void ChangeViewStateAndNavBar(IVisualCanvasBase popup)
    {
        // Depth 0 is set while the base buttons are forced to show, and -1 takes that override
        // back.
        SetNavBarOverrideDepth(FindBooleanInStack(popup, static (x, _) => x.ForceDisplayBaseButtons) == BooleanStack.On ? 0 : -1);
        SetNavBarActive(FindBooleanInStack(popup, static (x, _) => x.HideNavBar) != BooleanStack.On);
        ApplyNavBarHeightOverrideForSafeAreaView(popup);
        OnChangeViewState?.Invoke();
    }

    private void ApplyNavBarHeightOverrideForSafeAreaView(IVisualCanvasBase popup)
    {
        // The margin makes room for the bar, so it is left alone where the bar is hidden or the
        // popup lies above it.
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
        // The loading screen doesn't get a bar; the next screen asks again.
        if (navBarView != null || isNavBarMissing || GetCurrentEntry() is not { } top || top.Setting.Name == "Loading")
            return;
        // The flags are read from the popup's loaded template, so the wait for it must come first.
        // A screen that hides the bar puts off its making.
        if ((await top.PopupOperation.WaitAsync())?.GetComponent<IVisualCanvasBase>() is not { } template
            || FindBooleanInStack(template, static (x, _) => x.HideNavBar) == BooleanStack.On)
            return;
        try
        {
            await CreateNavBarAsync();
        }
        catch (Exception e)
        {
            // The exception ends here, so whoever awaits this method goes on without a bar.
            isNavBarMissing = true;
            logger.LogException(e);
        }
    }

    private async Task CreateNavBarAsync()
    {
        // The scope is set before the template has loaded, while navBarView is still null.
        // Checking the scope therefore keeps a call made during the load from building a second
        // bar.
        if (navBarPopupScope != null)
            return;
        if (!TryGetPopupSettingByAddressOrType(settings.NavigationSettings.NavigationBar, out PopupAssetReferenceSetting? setting))
            throw new InvalidOperationException($"No nav bar found with settings type:{typeof(NavBarCanvasView)}");

        // Made before the first wait, so that a second call finds it.
        var scene = host.Scenes.Create($"{nameof(NavBarCanvasView)} by {Tag}");
        navBarPopupScope = CreateNewScope(typeof(NavBarCanvasView), scene);
        var template = await assetCatalogService.LoadAsset<SceneObject>(setting.AssetReference).WaitAsync();
        var bar = template is null ? null
            : navBarPopupScope.Container.Resolve<InjectableInstantiator>().Builder(template).UseTemplateName().InstantiateAs<NavBarCanvasView>();
        // A missing template and one without the right view both end here, and the caller logs it.
        navBarView = bar ?? throw new InvalidOperationException($"The template '{setting.Address}' gives no {nameof(NavBarCanvasView)}.");
        scene.Add(navBarView.SceneObject);
        // Starts hidden, so that the next call has something to fade in from.
        navBarView.StartWithShowOrHide(false);
        navBarView.ShowOrHide(true, NavBarFadeSeconds);
    }
}
