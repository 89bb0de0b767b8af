using Brindle;

namespace Nightlore;

public sealed partial class PopupFactory
{
    private PopupScope? performanceTrackingScope;

    /// <summary>Shows developers what the frames cost, above everything and for good. The route table can forbid it.</summary>
    public async Task CreatePerformanceTrackingViewAsync()
    {
        if (performanceTrackingScope != null || !settings.ShowDebugStats || !TryGetPopupSettingByAddressOrType(settings.DebugStats, out PopupAssetReferenceSetting? setting))
            return;
        performanceTrackingScope = CreateNewScope(typeof(PerformanceTrackingView), host.Scenes.Create($"{nameof(PerformanceTrackingView)} by {Tag}"));
        var view = await CreateLastingViewAsync<PerformanceTrackingView>(setting, performanceTrackingScope);
        await DoFadeEnterAsync(view, static () => { });
    }
}
