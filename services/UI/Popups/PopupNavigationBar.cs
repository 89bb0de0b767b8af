using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// The navigation bar. It is made for the first screen that shows it, stays until the game restarts, and follows the settings of the screen on top.
/// </summary>
internal sealed class PopupNavigationBar(PopupFactory factory, PopupStack stack)
{
    private const float FadeSeconds = 0.2f;

    private PopupScope? scope;
    private Task? creation;

    public NavBarCanvasView? View { get; private set; }

    public void SetActive(bool active) => View.Live()?.ShowOrHide(active, FadeSeconds);

    /// <param name="owner">The screen whose settings count; another one than the popup while two screens stand side by side.</param>
    public void Follow(IVisualCanvasBase owner, IVisualCanvasBase popup)
    {
        View.Live()?.OverrideStackDepth = stack.FindBooleanInStack(owner, static (x, _) => x.ForceDisplayBaseButtons) == BooleanStack.On ? 0 : -1;
        SetActive(stack.FindBooleanInStack(owner, static (x, _) => x.HideNavBar) != BooleanStack.On);
        ApplyNavBarHeightOverrideForSafeAreaView(popup);
    }

    /// <summary>Makes the bar if the screen on top shows it.</summary>
    /// <param name="guard">Logs what goes wrong: without a bar the game can still be played.</param>
    public async Task InitializeIfNeeded(Func<Task, Task> guard)
    {
        if (View != null || stack.Top is not { } top || top.Setting.Name == "Loading")
            return;
        if ((await top.PopupOperation.WaitAsync())?.GetComponent<IVisualCanvasBase>() is { } template
            && stack.FindBooleanInStack(template, static (x, _) => x.HideNavBar) != BooleanStack.On)
            await (creation ??= guard(CreateNavBarAsync()));
    }

    public void Destroy()
    {
        if (View != null)
            View.SceneObject.DestroyNow();
        if (scope != null)
            scope.SceneObject.DestroyNow();
        creation = null;
    }

    private async Task CreateNavBarAsync()
    {
        if (!factory.TryGetPopupSettingByAddressOrType(factory.Settings.NavigationSettings.NavigationBar, out PopupAssetReferenceSetting? setting))
            throw new InvalidOperationException($"No nav bar found with settings type:{typeof(NavBarCanvasView)}");
        scope = factory.CreateLastingScope<NavBarCanvasView>();
        View = await factory.CreateLastingViewAsync<NavBarCanvasView>(setting, scope);
        View.StartWithShowOrHide(false);
        View.ShowOrHide(true, FadeSeconds);
    }

    private void ApplyNavBarHeightOverrideForSafeAreaView(IVisualCanvasBase popup)
    {
        if (View == null || !PopupStack.FindNavAttachmentSettings(popup, out var settings) || !settings.HasOverrideSafeArea
            || stack.FindBooleanInStack(popup, static (x, _) => x.HideNavBar) == BooleanStack.On
            || stack.FindBooleanInStack(popup, static (x, _) => x.OverlayAboveNavBar) == BooleanStack.On)
            return;
        foreach (var area in settings.OverrideSafeAreaWithNavHeightOthers)
            area.SetBottomMinimumMarginOverride(View.NavHeight);
        settings.OverrideSafeAreaWithNavHeight.Live()?.SetBottomMinimumMarginOverride(View.NavHeight);
    }
}
