using Nightlore.Engine;

namespace Brindle;

public interface IVisualNavigationBar
{
    /// <summary>Returns the button that opens a route, if the bar has one.</summary>
    SceneObject? FindNavigationButton(string navigateTo);
    RectTransform? OverrideContent { get; }
    int SortingOrder { get; }
    float NavHeight { get; }
    SceneObject SceneObject { get; }
    void SetInteractable(bool interactable);
}

public interface IVisualNavigationBarItem
{
    bool Shown { get; }
    void Show(bool enable, bool instant);
}
