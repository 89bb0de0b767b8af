using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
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
        Details = state.Seasons?.Find(x => x.Name == Details?.Name) ?? Details ?? state.Seasons?.Find(static x => x.HasUnwatched()) ?? state.Seasons?.LastOrDefault();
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
        if (grid is null || last < 0 || last == shown || eventsService.LastWatchedEpisode is { } read && EpisodesDetails[last].EpisodeNumber != read.EpisodeNumber + 1)
            return;
        shown = last;
        await Wait.NextFrame();
        if (grid.Live() is { } view)
            await view.ScrollToAsync(last, 0.5f, 0.33f, 1, Maths.Easing.InOutExpo);
    }
}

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

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(userObjects is [EventFamilyDetails family, ..] ? family : null, grid);
}

/// <summary>A list of episodes, each in the cell that it names. A press plays one, or unlocks one of a past event for stones.</summary>
[DefaultListElement(typeof(EventDetailsElement))]
public sealed class EventDetailsContentProvider : MultiTemplateContentProvider<EventDetails>
{
    [Authored] private WiredEvent m_OnEventUnlocked = new();
    [Authored] private WiredEvent m_OnEventWatched = new();
    private EventsService eventsService = null!;
    private IPopupFactory popupFactory = null!;
    private INetworkService networkService = null!;
    private INLInventoryProvider inventory = null!;
    private bool isBusy;

    [Inject]
    public void Initalize(IPopupFactory popups, INetworkService network, EventsService events, INLInventoryProvider owned) =>
        (popupFactory, networkService, eventsService, inventory) = (popups, network, events, owned);

    public Task DoVisualNovelViewAsync(EventDetails episode) => OneAtATimeAsync(async () =>
    {
        await eventsService.ChooseEpisodeAsync(episode);
        m_OnEventWatched.Invoke();
    });

    [Wired]
    public void DoUnlockAll()
    {
        if (List is { Count: > 0 } episodes)
            DoUnlockEventAsync([.. episodes]).Forget();
    }

    /// <summary>Episodes that are open already aren't paid for.</summary>
    public Task DoUnlockEventAsync(List<EventDetails> episodes) => OneAtATimeAsync(async () =>
    {
        var closed = episodes.FindAll(static x => x.IsLocked);
        var price = closed.Sum(static x => x.StoneUnlockPrice);
        if (inventory.GetAmount(InventoryKeys.TotalStones) < price)
        {
            await popupFactory.ShowWarningPopupOnTopForKeyAsync("UI/StoryUnlockTooDear");
            return;
        }
        if (!await popupFactory.ShowConfirmationPopupOnTopForKeyAsync("UI/StoryUnlock", "UI/StoryUnlock", args: [closed.Count, price], kind: QuestionKind.Payment))
            return;
        var request = new EventsRequest { UnlockArchivedEventFamily = episodes[0].FamilyName, UnlockArchivedEvent = [.. episodes.Select(static x => x.Name)] };
        if (await networkService.Do(request).IgnoreCache(true).FetchAsync<EventsResponse>() is { IsErroredOrMaintenance: false })
            m_OnEventUnlocked.Invoke();
    });

    /// <summary>Each answer of the server has new objects.</summary>
    public override object? KeyAt(int row) => List?.ElementAtOrDefault(row)?.Name;

    protected override int GetPoolIndexForData(int row) => Templates.ToList().FindIndex(x => x.SceneObject.Name == List![row].Template);

    private async Task OneAtATimeAsync(Func<Task> work)
    {
        if (isBusy)
            return;
        isBusy = true;
        try
        {
            await work();
        }
        finally
        {
            isBusy = false;
        }
    }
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
