namespace Brindle;

/// <summary>Says which screens and popups there are.</summary>
public interface IRootCanvasPopupViewsLifetimeConfiguration
{
    void GetRootCanvasViewsProvidedByPopupFactory(List<IPopupCreationSettings> settings);
    PopupNavigationSettings GetNavigationSettings();
}
