using Nightlore.Engine;

namespace Nightlore;

/// <summary>Lets a story go on when the sequence on the same screen has ended.</summary>
public sealed class TimelineSequenceViewScriptPlayback : DialoguePlaybackBase
{
    private ITimelineSequenceView? timelineSequenceView;

    [Wired]
    public void UserRequestedSkip()
    {
        if (Presenter.Live() is not { Headers: { } headers } presenter)
            return;
        headers.DisableSkipConfirmation = true;
        presenter.UserRequestedSkip();
    }

    protected override void OnCreated() => timelineSequenceView = GetComponent<ITimelineSequenceView>();

    protected override void OnInitialized()
    {
        base.OnInitialized();
        if (timelineSequenceView is { } view)
            view.OnSequenceCompleted = () => Presenter.Live()?.DialogueRunner.DialogueComplete();
    }
}
