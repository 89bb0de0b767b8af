using Nightlore.Engine;

namespace Brindle;

/// <summary>The parts that the popup stack shows besides its views.</summary>
public sealed class PopupNavigationSettings
{
    [Authored] private string m_NavigationBar = "NavBarCanvasView";

    /// <summary>Name or address of the navigation bar's view.</summary>
    public string NavigationBar { get => m_NavigationBar; set => m_NavigationBar = value; }

    [field: Authored] public AssetReference<SceneObject> HudTemplate { get; set; } = new();
}
