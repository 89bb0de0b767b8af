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
    private LayoutElement? element;
    private float most;

    protected override void OnCreated()
    {
        element = GetComponent<LayoutElement>() is { IgnoreLayout: false } own ? own : null;
        most = element?.PreferredHeight ?? SceneObject.Rect!.Height;
    }

    /// <summary>Without rows all keeps its height: they may still come.</summary>
    protected override void OnLateUpdate()
    {
        var none = rows.Height <= 0;
        if (element is not null)
            element.PreferredHeight = none ? element.PreferredHeight : Math.Min(rows.Height, most);
        else if (SceneObject.Rect is { Parent: RectTransform parent } own)
            own.SetSizeWithCurrentAnchors(1, Math.Min(none ? most : rows.Height + around, parent.Height));
    }
}
