using Nightlore.Engine;

namespace Nightlore;

/// <summary>Makes a list in a popup only as high as its rows, up to the height that its <see cref="LayoutElement"/> gives.</summary>
public sealed class RowsHeight : Component
{
    [Authored] private RectTransform rows = null!;
    private LayoutElement element = null!;
    private float most;

    protected override void OnCreated()
    {
        element = GetComponent<LayoutElement>()!;
        most = element.PreferredHeight;
    }

    /// <summary>Without rows it keeps its height: they may still come.</summary>
    protected override void OnLateUpdate()
    {
        if (rows.Height > 0)
            element.PreferredHeight = Math.Min(rows.Height, most);
    }
}
