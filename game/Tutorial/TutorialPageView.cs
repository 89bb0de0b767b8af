using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A page of the gallery that plays single chapters of the tutorial in the running game.</summary>
public sealed class TutorialPageView : UICanvasView<EmptyViewModel>
{
    [Inject] private IStoryEventService stories = null!;
    [Inject] private PopupNavigation navigation = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public void Play(string chapter) => PlayAsync(chapter).Forget();

    /// <summary>Comes back to this page after the chapter, which may have closed it.</summary>
    private async Task PlayAsync(string chapter)
    {
        var way = navigation;
        if (await stories.StartStoryAsync(chapter) is not { } presenter)
            return;
        await presenter.WaitForExitAsync();
        way.Navigate("Tutorial");
    }
}
