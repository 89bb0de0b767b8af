using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows the comic's title and a bar for each page, filled up to the present one.</summary>
public sealed class ComicHeader : Graphic
{
    private const float Gap = 10;

    [Authored] private GenericTimelineSequenceView view = null!;
    [Authored] private LocalizeTextEvent title = null!;
    [Authored] private LocalizeTextEvent page = null!;
    [Authored] private Color passed = Color.White;
    private ControlSequenceDirector? told;
    private int current = -1;

    protected override void OnCreated() => Tell(1, 1);

    /// <summary>A comic that has come in this frame is drawn with its title.</summary>
    protected override void OnLateUpdate()
    {
        if (view.ControlSequenceDirector.Live() is not { } control || control.Waits.Count == 0)
            return;
        if (told != control)
        {
            (told, current) = (control, -1);
            title.SetTableAndEntryFromPath(control.Title);
        }
        if (current == control.CurrentPage)
            return;
        current = control.CurrentPage;
        Tell(current + 1, control.Waits.Count);
    }

    private void Tell(int number, int count)
    {
        page.SetArg("page", number, dontRefresh: true);
        page.SetArg("pages", count);
    }

    protected override void Draw(Painter painter)
    {
        if (told.Live() is not { } control)
            return;
        var (rect, count) = (Rect.Rect, control.Waits.Count);
        var width = (rect.Width - Gap * (count - 1)) / count;
        for (var i = 0; i < count; i++)
            painter.FillRounded(new(rect.X + i * (width + Gap), rect.Y, width, rect.Height), rect.Height / 2, i <= current ? passed : Color);
    }
}
