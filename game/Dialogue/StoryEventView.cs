using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The screen of a story. Going back doesn't close it, and the device stays awake.</summary>
public sealed class StoryEventView : UICanvasComponentView<EmptyViewModel>, IStoryOrSequenceView
{
    private InputService? inputService;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Inject]
    public void Constructor(InputService inputService) => this.inputService = inputService;

    public override bool PreventGlobalBackInput() => true;

    protected override void OnCreated()
    {
        base.OnCreated();
        inputService?.AddSleepTimeoutBlocker();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        inputService?.RemoveSleepTimeoutBlocker();
    }
}
