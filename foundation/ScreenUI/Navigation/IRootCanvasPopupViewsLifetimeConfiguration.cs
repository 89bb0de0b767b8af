namespace Brindle;

/// <summary>Provides the list of all screens and popups.</summary>
public interface IRootCanvasPopupViewsLifetimeConfiguration
{
    void GetRootCanvasViewsProvidedByPopupFactory(List<IPopupCreationSettings> settings);
    PopupNavigationSettings GetNavigationSettings();
}
