using Nightlore.Engine;

namespace Nightlore;

public sealed class RepeatUntilInput : TimelineClip
{
    [Authored] private bool onClick = true;
    private Button? btn;
    private bool doSkip;

    public void DoSkip()
    {
        doSkip |= IsActive;
        if (doSkip)
            btn?.OnClick.RemoveListener(DoSkip);
    }

    internal void Listen(Button? button)
    {
        btn = button;
        if (onClick)
            btn?.OnClick.AddListener(DoSkip);
    }

    protected override void Show(TimelineDirector director, in TimelineFrame frame)
    {
        if (doSkip)
            director.Time = End;
    }

    /// <summary>Repeats only when the sequence has played to the end of the part: a reader who turns the page or skips goes on.</summary>
    protected override void OnLeft(TimelineDirector director, in TimelineFrame frame)
    {
        if (!doSkip && frame.IsPlaying && frame.Time >= End)
            director.Time = Start + (frame.Time - End);
    }
}
