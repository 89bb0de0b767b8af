using Nightlore.Engine;

namespace Brindle;

/// <summary>Two elements, of which other components show one.</summary>
public sealed class SwapCanvasGroup : Component
{
    [Authored] private SceneObject? defaultElement;
    [Authored] private SceneObject? secondaryElement;

    public SceneObject? DefaultElement => defaultElement;
    public SceneObject? SecondaryElement => secondaryElement;
}
