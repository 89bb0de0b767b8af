using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The episodes of a season. The screen closes when the last one was read.</summary>
public partial class EpisodeSelectionViewModel(IPopupFactory popupFactory, EventsService eventsService, StoryPackages packages) : VisualViewModelBase
{
    private GridView? grid;
    private bool? seasonFinished;
    private bool navigateToSeason;
    private int shown = -1;

    [ObservableProperty] private EventFamilyDetails? details;

    /// <summary>The episodes that were read, and the next one. Later ones stay hidden.</summary>
    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(WatchedCount), nameof(TotalCount))]
    private List<EventDetails> episodesDetails = [];

    /// <summary>Whether the screen closes after the last episode.</summary>
    protected virtual bool LeavesWhenRead => true;

    protected bool IsOnTop => popupFactory.IsCurrentPopup(this);

    public int WatchedCount => EpisodesDetails.Count(static x => x.IsWatched);
    public int TotalCount => Details?.Events.Count ?? 0;

    /// <param name="family">The season; without one, the first that isn't finished.</param>
    /// <param name="view">The grid, which scrolls to the next episode.</param>
    public virtual void Initialize(EventFamilyDetails? family, GridView? view)
    {
        (Details, grid) = (family, view);
        eventsService.AddListener(UpdateEvents);
    }

    public override void OnReturned()
    {
        base.OnReturned();
        if (navigateToSeason)
            Close();
    }

    public override void OnViewModelDestroyed()
    {
        base.OnViewModelDestroyed();
        eventsService.RemoveListener(UpdateEvents);
    }

    protected virtual void UpdateEvents(EventsServiceResponse state)
    {
        // Each answer of the server has new objects.
        Details = state.Seasons?.Find(x => x.Name == Details?.Name) ?? Details ?? state.Seasons?.Find(static x => x.HasUnwatched())
            ?? state.Seasons?.LastOrDefault();
        var isFinished = Details?.AllStoriesWatched() == true;
        if (seasonFinished == false && isFinished && LeavesWhenRead)
            navigateToSeason = true;
        seasonFinished = Details is null ? null : isFinished;
        if (navigateToSeason && IsOnTop)
        {
            Close();
            return;
        }
        var all = EventDetails.ToList(Details, state.StoriesWatched, state.StoriesUnlocked);
        EpisodesDetails = all.FindIndex(static x => x.NewOrAvailable) is >= 0 and var next ? all[..(next + 1)] : all;
        packages.ShowRewardsAsync(EpisodesDetails).Forget();
        ShowNextAsync().Forget();
    }

    private void Close()
    {
        navigateToSeason = false;
        if (popupFactory.FindTopPopup<IVisualBase>(x => x.ViewModelHandle == this) is { } view)
            popupFactory.CloseThisPopup(view);
    }

    /// <summary>Scrolls to a new last episode, once. After reading an older episode again the list stays where it is.</summary>
    private async Task ShowNextAsync()
    {
        var last = EpisodesDetails.Count - 1;
        if (grid is null || last < 0 || last == shown
            || eventsService.LastWatchedEpisode is { } read && EpisodesDetails[last].EpisodeNumber != read.EpisodeNumber + 1)
        {
            return;
        }
        shown = last;
        await Wait.NextFrame();
        if (grid.Live() is { } view)
            await view.ScrollToAsync(last, 0.5f, 0.33f, 1, Maths.Easing.InOutExpo);
    }
}
