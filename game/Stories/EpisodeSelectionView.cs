using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <remarks>User object: the season.</remarks>
public sealed class EpisodeSelectionView : UICanvasComponentView<EpisodeSelectionViewModel>
{
    [Authored] private GridView grid = null!;
    [Inject] private IStoryEventService stories = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    /// <summary>Plays a story without marking it as read.</summary>
    [Wired]
    public void StartStory(string story) => stories.StartStoryAsync(story).Forget();

    public static void Show(IPopupFactory popupFactory, EventFamilyDetails family) => popupFactory.ShowPopupOnTopAsync<EpisodeSelectionView>(family).Forget();

    protected override void OnViewInitialize(object?[]? userObjects) =>
        ViewModel.Initialize(userObjects is [EventFamilyDetails family, ..] ? family : null, grid);
}

public sealed class EventDetailsElement : ListElementT<EventDetails>
{
    [Wired]
    public void DoVisualNovelView()
    {
        if (Item is { IsLocked: false } episode)
            (ContentProvider as EventDetailsContentProvider)?.DoVisualNovelViewAsync(episode).Forget();
    }

    [Wired]
    public void DoUnlockEvent()
    {
        if (Item is { IsForSale: true } episode)
            (ContentProvider as EventDetailsContentProvider)?.DoUnlockEventAsync([episode]).Forget();
    }
}
