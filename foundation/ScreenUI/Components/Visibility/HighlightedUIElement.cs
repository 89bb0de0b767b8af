using Nightlore.Engine;

namespace Brindle;

/// <summary>Shows an element above overlays while this component exists, as tutorials do. The canvas that it adds stays on the element.</summary>
public sealed class HighlightedUIElement : Component
{
    public const int Order = 1000;

    private bool originaloverrideSorting;
    private int originalsortingOrder;

    public Canvas Canvas { get; private set; } = null!;
    public bool CanvasExisted { get; private set; }

    protected override void OnCreated()
    {
        CanvasExisted = GetComponent<Canvas>() is not null;
        Canvas = SceneObject.GetOrAddComponent<Canvas>();
        SceneObject.GetOrAddComponent<GraphicRaycaster>();
        (originaloverrideSorting, originalsortingOrder) = (Canvas.OverrideSorting, Canvas.SortingOrder);
        (Canvas.OverrideSorting, Canvas.SortingOrder) = (true, Order);
    }

    protected override void OnDestroyed()
    {
        if (Canvas != null)
            (Canvas.OverrideSorting, Canvas.SortingOrder) = CanvasExisted ? (originaloverrideSorting, originalsortingOrder) : (false, 0);
    }
}
