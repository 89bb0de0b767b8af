using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Makes a list in a popup only as high as its rows, up to the height that its <see cref="LayoutElement"/> gives.
/// On a panel without one, the panel ends where the rows do, or with its parent.
/// </summary>
public sealed class RowsHeight : Component
{
    [Authored] private RectTransform rows = null!;

    /// <summary>What a panel leaves free above and below the rows, together.</summary>
    [Authored] private float around;

    /// <summary>How high the list is while it says that there is nothing.</summary>
    [Authored] private float whenEmpty;
    private LayoutElement? element;
    private float most;

    /// <summary>What the template gives a panel. Its parent may be lower for a moment.</summary>
    private float usual;

    protected override void OnCreated()
    {
        element = GetComponent<LayoutElement>() is { IgnoreLayout: false } own ? own : null;
        most = element?.PreferredHeight ?? float.PositiveInfinity;
        usual = SceneObject.Rect!.Height;
    }

    /// <summary>Without rows and a height for that, all keeps its height: they may still come.</summary>
    protected override void OnLateUpdate()
    {
        var own = SceneObject.Rect!;
        var height = rows.Height > 0 ? rows.Height + around : whenEmpty > 0 ? whenEmpty : element?.PreferredHeight ?? usual;
        if (element is not null)
            element.PreferredHeight = Math.Min(height, most);
        else if (own.Parent is RectTransform parent)
            own.SetSizeWithCurrentAnchors(1, Math.Min(height, parent.Height));
    }
}
