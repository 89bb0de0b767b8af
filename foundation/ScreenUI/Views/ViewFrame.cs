using Nightlore.Engine;

namespace Brindle;

/// <summary>The frame of a screen or popup. A view on the same object finds its content here, so its template need not name it.</summary>
public sealed class ViewFrame : TemplateFrame
{
    [Authored] private CanvasGroup content = null!;

    /// <summary>The part that moves when the view opens and closes.</summary>
    [Authored] private RectTransform moved = null!;

    public CanvasGroup Content => content;
    public RectTransform Moved => moved;
}
