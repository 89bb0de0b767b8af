using Nightlore.Engine;

namespace Nightlore;

/// <summary>Plays a part again and again until the reader presses the bound button, or <see cref="RepeatUntilInput.DoSkip"/> is called.</summary>
public sealed class RepeatUntilInputTrack : TimelineTrack<RepeatUntilInput>
{
    [Authored] private SceneObject bound = null!;

    protected override void OnBuilt(TimelineDirector director)
    {
        for (var i = 0; i < Clips.Count; i++)
            Clips[i].Listen(bound.GetComponent<Button>());
    }
}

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
