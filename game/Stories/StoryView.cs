/*
 * Hands the story menu's buttons on to StoryViewModel, which holds the state and decides what
 * opens, and has it refresh the stamina on each update.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed class StoryView : UICanvasView<StoryViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    [Wired]
    public void DoSeasonStoryView() => ViewModel.DoSeasonStoryView();

    [Wired]
    public void DoEpisodeStoryView() => ViewModel.DoEpisodeStoryView();

    [Wired]
    public void DoEventHome() => ViewModel.DoEventHome();

    [Wired]
    public void DoArchive() => ViewModel.DoArchive();

    [Wired]
    public void DoStoryChat() => ViewModel.DoStoryChat();

    [Wired]
    public void Choose(int place) => ViewModel.Choose(place);

    /// <summary>
    /// Nothing waits for the reading to end. The view model ignores the tap while the episode is
    /// locked or there is none.
    /// </summary>
    [Wired]
    public void Read() => ViewModel.ReadAsync().Forget();

    protected override void OnUpdate()
    {
        base.OnUpdate();
        ViewModel?.UpdateStamina();
    }
}

[Gallery("StoryHub", "Screens")]
public sealed class StoryHubPage() : ScreenPage("Story");
