/*
 * Puts a view with frame statistics on screen when the settings ask for it. The view gets a scene
 * and a scope of its own, is made from a loaded template and then faded in. Once it exists,
 * further calls return at once.
 */
using Autofac;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class PopupFactory
{
    private PerformanceTrackingView? performanceTrackingView;

    /// <summary>Nothing happens where the route table says so, or names no such view.</summary>
    public async Task CreatePerformanceTrackingViewAsync()
    {
        if (performanceTrackingView != null || !settings.ShowDebugStats || !TryGetPopupSettingByAddressOrType(settings.DebugStats, out PopupAssetReferenceSetting? setting))
            return;
        var scene = host.Scenes.Create($"{nameof(PerformanceTrackingView)} by {Tag}");
        var popupScope = CreateNewScope(typeof(PerformanceTrackingView), scene);
        // Checked again after the wait, since another call may have made the view while the
        // template was loading.
        if (await assetCatalogService.LoadAsset<SceneObject>(setting.AssetReference).WaitAsync() is not { } template || performanceTrackingView != null)
            return;
        performanceTrackingView = popupScope.Container.Resolve<InjectableInstantiator>().Builder(template).UseTemplateName().InstantiateAs<PerformanceTrackingView>();
        if (performanceTrackingView == null)
            return;
        scene.Add(performanceTrackingView.SceneObject);
        DoFadeEnterAsync(performanceTrackingView, static () => { }).Forget();
    }
}
