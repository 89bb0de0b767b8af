/*
 * Carries the routes, the navigation settings and the debug display's options as plain data, with
 * defaults for whatever the creator leaves unset.
 */
using Brindle;

namespace Nightlore;

public sealed class PopupFactorySettings
{
    public List<PopupAssetReferenceSetting> PopupAssetReferenceSettings { get; set; } = [];
    public PopupNavigationSettings? NavigationSettings { get; set; }

    /// <summary>The route of the loading screen.</summary>
    public string GameEntryLoading { get; set; } = "Loading";
    public bool ShowDebugStats { get; set; }
    public string DebugStatsAddress { get; set; } = "PerformanceTrackingCanvas";
}
