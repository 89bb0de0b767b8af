using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>For the gallery: each chapter of the tutorial by itself, in the running game.</summary>
public sealed class TutorialPageView : UICanvasView<EmptyViewModel>
{
    [Inject] private IStoryEventService stories = null!;
    [Inject] private PopupNavigation navigation = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public void Play(string chapter) => PlayAsync(chapter).Forget();

    /// <summary>Chapters lead elsewhere, and this screen may be gone when they end.</summary>
    private async Task PlayAsync(string chapter)
    {
        var way = navigation;
        if (await stories.StartStoryAsync(chapter) is not { } presenter)
            return;
        await presenter.WaitForExitAsync();
        way.Navigate("Tutorial");
    }
}
