using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Makes a list in a popup only as high as its rows, up to the height that its <see cref="LayoutElement"/> gives.
/// On a panel without one, the panel ends where the rows do, or with its parent.
/// </summary>
public sealed class RowsHeight : Component
{
    [Authored] private RectTransform rows = null!;

    /// <summary>Free height of the panel above and below the rows, in total.</summary>
    [Authored] private float around;

    /// <summary>Height of the list while it is empty.</summary>
    [Authored] private float whenEmpty;

    /// <summary>The rows can't be scrolled, so a crowded screen may not squeeze the list.</summary>
    [Authored] private bool keepsAll;
    private LayoutElement? element;
    private float most;

    /// <summary>Height of the panel in the template.</summary>
    private float usual;

    protected override void OnCreated()
    {
        element = GetComponent<LayoutElement>() is { IgnoreLayout: false } own ? own : null;
        most = element?.PreferredHeight ?? float.PositiveInfinity;
        usual = SceneObject.Rect!.Height;
    }

    /// <summary>Fits the height to the rows. An empty list without a height of its own keeps its size, since rows may still come.</summary>
    protected override void OnLateUpdate()
    {
        var own = SceneObject.Rect!;
        var height = rows.Height > 0 ? rows.Height + around : whenEmpty > 0 ? whenEmpty : element?.PreferredHeight ?? usual;
        if (element is not null)
        {
            element.PreferredHeight = Math.Min(height, most);
            if (keepsAll)
                element.MinHeight = element.PreferredHeight;
        }
        else if (own.Parent is RectTransform parent)
            own.SetSizeWithCurrentAnchors(1, Math.Min(height, parent.Height));
    }
}
