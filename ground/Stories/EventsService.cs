using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What listeners of the <see cref="EventsService"/> are told.</summary>
public sealed class EventsServiceResponse
{
    /// <summary>The running event.</summary>
    public ActiveEventFamilyDetails? ActiveEventFamilyDetails { get; init; }

    /// <summary>Past events; none until the server has told them, like the seasons.</summary>
    public List<EventFamilyDetails>? Archive { get; init; }

    /// <summary>In the order in which they are read.</summary>
    public List<MainStoryEventFamilyDetails>? Seasons { get; init; }

    /// <summary>Names of episodes, by family.</summary>
    public required Dictionary<string, HashSet<string>> StoriesUnlocked { get; init; }

    /// <summary>The same. An episode belongs to them once its reward is paid.</summary>
    public required Dictionary<string, HashSet<string>> StoriesWatched { get; init; }
    public required ConquestCache ConquestCache { get; init; }
    public long ConquestFloor => ConquestCache.Floor;
    public MonsterInstance? NextStoryEnemy { get; init; }

    /// <summary>The running event has begun anew, or has an episode to read or a reward to take.</summary>
    public bool HasEventNews => ActiveEventFamilyDetails is { HasReadyRewards: true } or { IsPlayable: true, CurrentPoints: 0 } || EventDetails.ToList(ActiveEventFamilyDetails, StoriesWatched).Exists(static x => x.New);
}

/// <summary>Knows all stories that the player can read, and how far they are, and plays an episode from its first line to its reward.</summary>
[GameService]
public sealed class EventsService : IGameEntryStartAsync, IDisposable
{
    private const int MostClaims = 4;

    private const float SecondsBeforeNext = 15;

    /// <summary>Behind everything else that happens at the end of a story.</summary>
    private const int EndPriority = 9000;

    /// <summary>Toasts that wait while a story is read.</summary>
    private const NotificationOverlayType BlockedToasts =
        NotificationOverlayType.RelationshipUnlocked | NotificationOverlayType.ChatMessage | NotificationOverlayType.ServerNotification
        | NotificationOverlayType.MissionClaimed | NotificationOverlayType.RaidInvite | NotificationOverlayType.StoryChatMessage;

    private readonly NetworkService networkService;
    private readonly IncidentalService incidentalService;
    private readonly NetworkCacheTimestampService networkCache;
    private readonly StoryEventService storyEventService;
    private readonly PlayerSave save;
    private readonly AccountVariables variables;
    private readonly ReviewQuestion reviews;
    private readonly PopupFactory popupFactory;
    private readonly IMessenger messenger;
    private readonly ILogger logger;
    private readonly List<Action<EventsServiceResponse>> listeners = [];
    private readonly Dictionary<string, HashSet<string>> newStoriesBeingWatched = [];
    private readonly ActiveEventCache activeEventCache = new();
    private readonly ConquestCache conquestCache = new();
    private ActiveEventFamilyDetails? activeEventFamilyDetails;
    private List<EventFamilyDetails>? archive;
    private List<MainStoryEventFamilyDetails>? seasons;
    private Task<bool>? activeEventCacheTask;
    private Task<bool>? conquestTowerCacheTask;
    private EventDetails? reading;
    private Dictionary<string, HashSet<string>> storiesUnlocked = [];
    private Dictionary<string, HashSet<string>> storiesWatched = [];

    public EventsService(
        NetworkService network, IncidentalService incidentals, NetworkCacheTimestampService cachedLists,
        StoryEventService stories, PlayerSave save, AccountVariables variables, ReviewQuestion reviews,
        PopupFactory popups, IMessenger messenger, ILogger logger)
    {
        (networkService, incidentalService, networkCache, storyEventService, this.save, this.variables, this.reviews) = (network, incidentals, cachedLists, stories, save, variables, reviews);
        (popupFactory, this.messenger, this.logger) = (popups, messenger, logger);
        incidentalService.RegisterListener(IncidentalsListener);
    }

    /// <summary>The last that was read to its end since the player began to read; none if the player left before.</summary>
    public EventDetails? LastWatchedEpisode { get; private set; }

    /// <summary>The player's floor in the tower, as far as it is known.</summary>
    public long CurrentCachedFloor => conquestCache.Floor;

    public bool DoneInitialTutorial => variables.IsInitialTutorialDone;

    public Task OnGameStartAsync()
    {
        networkCache.AddListener<EventsRequest, EventsResponse>(NetworkCacheUtility.EventsRequest, UpdateEvents, doRequest: true);
        return Task.CompletedTask;
    }

    public void Dispose()
    {
        networkCache.RemoveListener<EventsRequest, EventsResponse>(NetworkCacheUtility.EventsRequest, UpdateEvents);
        incidentalService.UnregisterListener(IncidentalsListener);
    }

    /// <summary>Hears of the present state at once.</summary>
    public void AddListener(Action<EventsServiceResponse> listener)
    {
        listeners.Add(listener);
        listener(GetLatestResponse());
    }

    public void RemoveListener(Action<EventsServiceResponse> listener) => listeners.Remove(listener);

    public EventsServiceResponse GetLatestResponse()
    {
        // The server counts an episode as read before its reward has been shown.
        foreach (var (family, names) in newStoriesBeingWatched)
            storiesWatched.GetValueOrDefault(family)?.ExceptWith(names);
        return new()
        {
            ActiveEventFamilyDetails = activeEventFamilyDetails,
            Archive = archive,
            Seasons = seasons,
            StoriesUnlocked = storiesUnlocked,
            StoriesWatched = storiesWatched,
            ConquestCache = conquestCache,
            NextStoryEnemy = activeEventCache.NextStoryEnemy,
        };
    }

    public void Refresh() => networkCache.Refresh(NetworkCacheUtility.EventsRequest, forced: true);

    /// <summary>Asks how the player stands in the running event, once, unless forced. Calls made meanwhile get the same answer.</summary>
    public Task<bool> InitializeActiveEventDetailsAsync(bool force)
    {
        if (activeEventCacheTask is null or { IsCompleted: true })
            activeEventCacheTask = activeEventCache.InitializeRequest(networkService, force);
        return TellWhenLoadedAsync(activeEventCacheTask);
    }

    public Task<bool> InitializConquestDetailsAsync(bool force)
    {
        if (conquestTowerCacheTask is null or { IsCompleted: true })
            conquestTowerCacheTask = conquestCache.InitializeRequest(networkService, force);
        return TellWhenLoadedAsync(conquestTowerCacheTask);
    }

    public void ResetActiveEventCache()
    {
        activeEventCache.Reset();
        RefreshActiveEvent();
    }

    public bool HasWatchedStory(string name) => storiesWatched.Values.Any(x => x.Contains(name));

    /// <summary>Asks whether an episode that was left in the middle goes on there, or from the beginning.</summary>
    public async Task ChooseEpisodeAsync(EventDetails episode)
    {
        if (IsBegun(episode.Name))
        {
            if (await popupFactory.ShowChoicePopupOnTopForKeyAsync("UI/StoryBegun", "UI/StoryLogRead", "UI/StoryHubAnew") is not { } goesOn)
                return;
            if (!goesOn)
                save.ForgetStoryPlace(episode.Name);
        }
        await DoVisualNovelViewAsync(episode);
    }

    /// <summary>Ends when the player is back from the episode and has its reward, or when it can't be played. There is one at a time.</summary>
    public async Task DoVisualNovelViewAsync(EventDetails episode)
    {
        if (reading is not null)
            return;
        (reading, LastWatchedEpisode) = (episode, null);
        messenger.Send(NotificationBlockMessage.Block(BlockedToasts));
        try
        {
            await PlayAsync(episode);
        }
        finally
        {
            messenger.Send(NotificationBlockMessage.Unblock(BlockedToasts));
            reading = null;
        }
    }

    private bool IsBegun(string episode) => save.FindStoryPlace(episode) is not null;

    private async Task PlayAsync(EventDetails episode)
    {
        var request = new EventsRequest { WatchedEventFamily = episode.FamilyName, WatchedEvent = episode.Name };
        var isFirst = storiesWatched.GetValueOrDefault(episode.FamilyName)?.Contains(episode.Name) != true;
        if (isFirst)
            SetOf(newStoriesBeingWatched, episode.FamilyName).Add(episode.Name);
        if (storiesUnlocked.GetValueOrDefault(episode.FamilyName)?.Contains(episode.Name) != true && await SendAsync(request) is not { IsErroredOrMaintenance: false })
            return;
        if (await storyEventService.Build(episode.Name).KeepPlace(forgetsAtEnd: false).StartStoryAsync() is not { } presenter)
            return;

        LoadNextAsync(episode).Forget();
        ToBeContinuedView? end = null;
        presenter.AddBeforeScriptComplete(EndPriority, async () =>
        {
            LastWatchedEpisode = episode;
            end = await ToBeContinuedView.ShowAsync(popupFactory, () => isFirst ? ClaimAsync(request) : Task.CompletedTask, EndedSeason(episode));
            // The story closes behind the popup, its music stays.
            if (end is not null)
                storyEventService.CurrentAudioScope.AddOwner(end.SceneObject);
        });
        await presenter.WaitForExitAsync();
        if (end is not null)
        {
            await end.WaitForExitAsync();
            save.ForgetStoryPlace(episode.Name);
        }
        NotifyListeners();
        if (end is not null)
            await reviews.ShowAsync();
    }

    /// <summary>Not while the first one reads its own pictures and sounds: both at once take 30 MB more than one after the other.</summary>
    private async Task LoadNextAsync(EventDetails episode)
    {
        await Wait.Seconds(SecondsBeforeNext);
        if (reading == episode)
            await storyEventService.LoadNextStoryAsync(FindNext(episode)?.Name);
    }

    private async Task ClaimAsync(EventsRequest request)
    {
        var (family, name) = (request.WatchedEventFamily!, request.WatchedEvent!);
        request.ClaimWatchedEventRewards = true;
        // One call, however often it is sent: if only the answer was lost, it comes again.
        var call = CallHeader.CreateId();
        for (var i = 0; i < MostClaims; i++)
        {
            var response = await SendAsync(request, call);
            // The player has been told why. Asking again would change nothing.
            if (response is { ExpectedErrorKey: not null })
                return;
            if (response is not { IsErroredOrMaintenance: false })
                continue;
            if (response.Payout is { } payout && await StoryRewardsLootView.ShowAsync(popupFactory, payout) is { } rewards)
                await rewards.WaitForExitAsync();
            newStoriesBeingWatched.GetValueOrDefault(family)?.Remove(name);
            SetOf(storiesWatched, family).Add(name);
            return;
        }
        await popupFactory.ShowWarningPopupOnTopForKeyAsync("StoryCouldNotClaimReward");
        await GameEntryPoint.RestartGameAsync(popupFactory);
    }

    private Task<EventsResponse?> SendAsync(EventsRequest request, string? call = null) =>
        networkService.Do(request).WithCallId(call ?? CallHeader.CreateId()).IgnoreCache(true).FetchAsync<EventsResponse>();

    /// <summary>The last season's last episode tells that it is over, and what is worth doing now.</summary>
    private string? EndedSeason(EventDetails episode) =>
        episode.EventFamilyDetails is MainStoryEventFamilyDetails season && FindNext(episode) is null ? season.Name : null;

    /// <summary>Across seasons; none after the last. What was read meanwhile may have opened it.</summary>
    private EventDetails? FindNext(EventDetails episode)
    {
        var episodes = ListOf(episode.EventFamilyDetails);
        if (episode.EpisodeNumber < episodes.Count)
            return episodes[(int)episode.EpisodeNumber];
        return (seasons ?? []).SkipWhile(x => x.Name != episode.FamilyName).Skip(1).Take(1).Where(static x => !x.IsPreview).SelectMany(ListOf).FirstOrDefault();
    }

    private List<EventDetails> ListOf(EventFamilyDetails family) =>
        family is ActiveEventFamilyDetails running ? EventDetails.ToList(running, storiesWatched) : EventDetails.ToList(family, storiesWatched, storiesUnlocked);

    private void UpdateEvents(EventsResponse response)
    {
        if (response.IsErroredOrMaintenance)
            return;
        var before = activeEventFamilyDetails;
        activeEventFamilyDetails = ActiveEventFamilyDetails.GenerateDetails(response);
        // The same event starts anew now and then: with nothing, like another one.
        if (activeEventFamilyDetails is null || (activeEventFamilyDetails.Name, activeEventFamilyDetails.Start) != (before?.Name, before?.Start))
            activeEventCache.Reset();
        activeEventFamilyDetails?.IsBegun = IsBegun;
        archive = [.. (response.ArchivedEventFamilies ?? []).Select(x => new EventFamilyDetails(x, storiesUnlocked, storiesWatched) { IsBegun = IsBegun })];
        seasons = [];
        foreach (var season in response.MainStoryEventFamilies ?? [])
            seasons.Add(new(season, storiesUnlocked, storiesWatched) { IsBegun = IsBegun, Former = seasons.LastOrDefault() });
        TakeIn(response);
    }

    private void IncidentalsListener(GameResponse response)
    {
        if (response is EventsResponse { IsErroredOrMaintenance: false } news)
            TakeIn(news);
    }

    private void TakeIn(EventsResponse response)
    {
        storiesUnlocked = response.StoriesUnlocked ?? storiesUnlocked;
        storiesWatched = response.StoriesWatched ?? storiesWatched;
        foreach (var family in (seasons ?? []).Concat(archive ?? []))
            (family.StoriesUnlocked, family.StoriesWatched) = (storiesUnlocked, storiesWatched);
        activeEventCache.UpdateData(response);
        conquestCache.UpdateData(response);
        RefreshActiveEvent();
        NotifyListeners();
    }

    private void RefreshActiveEvent()
    {
        if (activeEventFamilyDetails is not { } family)
            return;
        (family.CurrentPoints, family.StoryFloor, family.StoryCurrency) = (activeEventCache.Points, activeEventCache.Floor, activeEventCache.Currency);
        family.PointsRewardsClaimed = activeEventCache.PointsRewardsClaimed;
        (family.StaminaCosts, family.StaminaCostsMultiple) = (Tables.EventStaminaCost(1), Tables.EventStaminaCost(Tables.EVENT_MOST_FLOORS));
    }

    private async Task<bool> TellWhenLoadedAsync(Task<bool> request)
    {
        var isLoaded = await request;
        if (isLoaded)
        {
            RefreshActiveEvent();
            NotifyListeners();
        }
        return isLoaded;
    }

    private void NotifyListeners()
    {
        var state = GetLatestResponse();
        messenger.ShowDot(NotificationFlags.StoryEvent, seasons?.Exists(static x => x.NewOrAvailable) == true);
        foreach (var listener in listeners.ToArray())
        {
            try
            {
                listener(state);
            }
            catch (Exception e)
            {
                logger.LogException(e);
            }
        }
    }

    private static HashSet<string> SetOf(Dictionary<string, HashSet<string>> sets, string family) =>
        sets.TryGetValue(family, out var set) ? set : sets[family] = [];
}
