using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class EpisodeSelectionViewModel(EventsService eventsService, PackageService packageService) : VisualViewModelBase
{
    private readonly Dictionary<string, PackagePayout> rewards = [];
    private bool isLoadingRewards;
    private GridView? grid;
    private int shown = -1;

    [ObservableProperty] private EventFamilyDetails? details;

    /// <summary>All of the season.</summary>
    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(WatchedCount), nameof(TotalCount))]
    private List<EventDetails> episodesDetails = [];

    public int WatchedCount => EpisodesDetails.Count(static x => x.IsWatched);
    public int TotalCount => EpisodesDetails.Count;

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

    public void Initialize(GridView view)
    {
        grid = view;
        ShowNextAsync().Forget();
    }

    /// <summary>The first season that isn't finished; once all are, the last one stays.</summary>
    private void UpdateEvents(EventsServiceResponse state)
    {
        Details = state.Seasons?.Find(static x => x.HasUnwatched()) ?? state.Seasons?.LastOrDefault();
        var episodes = EventDetails.ToList(Details, state.StoriesWatched, state.StoriesUnlocked);
        foreach (var episode in episodes)
            episode.Reward = rewards.GetValueOrDefault(episode.Package ?? "");
        EpisodesDetails = episodes;
        LoadRewardsAsync(episodes).Forget();
        ShowNextAsync().Forget();
    }

    /// <summary>Brings the episode to read next into sight, once.</summary>
    private async Task ShowNextAsync()
    {
        var next = EpisodesDetails.FindIndex(static x => x.New);
        if (grid is null || next < 0 || next == shown)
            return;
        shown = next;
        await Wait.NextFrame();
        if (grid.Live() is { } view)
            await view.ScrollToAsync(next, 0.5f, 0.5f, 1, Maths.Easing.InOutExpo);
    }

    private async Task LoadRewardsAsync(List<EventDetails> episodes)
    {
        var missing = episodes.Where(static x => x is { Reward: null, Package: not null }).Select(static x => x.Package!).ToList();
        if (missing.Count == 0 || isLoadingRewards)
            return;
        isLoadingRewards = true;
        try
        {
            foreach (var (name, payout) in await packageService.GetPackagesDictAsync(missing, ResponseHandling.None) ?? [])
                rewards[name] = payout;
        }
        finally
        {
            isLoadingRewards = false;
        }
        foreach (var episode in EpisodesDetails)
            episode.Reward ??= rewards.GetValueOrDefault(episode.Package ?? "");
    }
}

/// <summary>The season that the player is reading, with its episodes.</summary>
public sealed class EpisodeSelectionView : UICanvasView<EpisodeSelectionViewModel>
{
    [Authored] private GridView grid = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(grid);
}

/// <summary>Episodes, each in the cell that it names. A press plays one.</summary>
[DefaultListElement(typeof(EventDetailsElement))]
public sealed class EventDetailsContentProvider : MultiTemplateContentProvider<EventDetails>
{
    private EventsService eventsService = null!;
    private bool isPlaying;

    [Inject]
    public void Initalize(EventsService events) => eventsService = events;

    public async Task DoVisualNovelViewAsync(EventDetails episode)
    {
        if (isPlaying)
            return;
        isPlaying = true;
        try
        {
            await eventsService.DoVisualNovelViewAsync(episode);
        }
        finally
        {
            isPlaying = false;
        }
    }

    protected override int GetPoolIndexForData(int row) => Templates.ToList().FindIndex(x => x.SceneObject.Name == List![row].Template);
}

public sealed class EventDetailsElement : ListElementT<EventDetails>
{
    [Wired]
    public void DoVisualNovelView()
    {
        if (Item is { IsLocked: false } episode)
            (ContentProvider as EventDetailsContentProvider)?.DoVisualNovelViewAsync(episode).Forget();
    }
}

[Gallery("StoryHub", "Screens")]
public sealed class StoryHubPage() : ScreenPage("Story");
