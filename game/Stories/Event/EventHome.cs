using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One of the rewards on the bar of points.</summary>
public sealed record EventStep(long Points, bool IsClaimed, bool IsReached, bool IsNext)
{
    public bool IsReady => IsReached && !IsClaimed;
    public bool IsOpen => !IsReached && !IsNext;
}

/// <summary>One of the floors on the map.</summary>
public sealed record EventStation(long Floor, bool IsDone, bool IsNext)
{
    public bool Exists => Floor > 0;
    public bool IsWon => Exists && IsDone;
    public bool IsAhead => Exists && !IsDone && !IsNext;
}

/// <summary>The episodes of the running event.</summary>
public sealed partial class EventStorySelectionViewModel(EventsService eventsService) : EmptyViewModel
{
    [ObservableProperty] private List<EventDetails> episodesDetails = [];

    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        eventsService.AddListener(UpdateEvents);
    }

    public override void OnViewModelDestroyed()
    {
        base.OnViewModelDestroyed();
        eventsService.RemoveListener(UpdateEvents);
    }

    private void UpdateEvents(EventsServiceResponse state) => EpisodesDetails = EventDetails.ToList(state.ActiveEventFamilyDetails, state.StoriesWatched);
}

/// <remarks>User object: what to do when it closes.</remarks>
public sealed class EventStorySelectionView : UICanvasComponentView<EventStorySelectionViewModel>
{
    private Action? onClosed;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(Action onClosed, IPopupFactory popupFactory) => popupFactory.ShowPopupOnTopAsync<EventStorySelectionView>(onClosed).Forget();

    protected override void OnViewInitialize(object?[]? userObjects) => onClosed = userObjects is [Action action, ..] ? action : null;

    protected override void OnViewExit()
    {
        onClosed?.Invoke();
        base.OnViewExit();
    }
}
