namespace Nightlore;

public sealed partial class PopupFactory
{
    private PopupScope? performanceTrackingScope;

    /// <summary>Opens the overlay with frame times for developers. It stays until the game restarts; the configuration can forbid it.</summary>
    public async Task CreatePerformanceTrackingViewAsync()
    {
        if (performanceTrackingScope != null || !settings.ShowDebugStats
            || !TryGetPopupSettingByAddressOrType(settings.DebugStats, out PopupAssetReferenceSetting? setting))
        {
            return;
        }
        performanceTrackingScope = CreateLastingScope<PerformanceTrackingView>();
        var view = await CreateLastingViewAsync<PerformanceTrackingView>(setting, performanceTrackingScope);
        await DoFadeEnterAsync(view, static () => { });
    }
}
