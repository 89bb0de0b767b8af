using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Knows all stories that the player can read, and which of them were read. Its other part plays an episode, from the first line to the reward.
/// </summary>
[GameService]
public sealed partial class EventsService : IGameEntryStartAsync, IDisposable
{
    private readonly NetworkService networkService;
    private readonly IncidentalService incidentalService;
    private readonly NetworkCacheTimestampService networkCache;
    private readonly StoryEventService storyEventService;
    private readonly PlayerSave save;
    private readonly AccountVariables variables;
    private readonly ReviewQuestion reviews;
    private readonly PopupFactory popupFactory;
    private readonly IMessenger messenger;
    private readonly Dictionary<string, HashSet<string>> newStoriesBeingWatched = [];
    private readonly AnswerOrder order;
    private readonly ActiveEventCache activeEventCache;
    private readonly ConquestCache conquestCache;
    private Action<EventsServiceResponse>? listeners;
    private ActiveEventFamilyDetails? activeEventFamilyDetails;
    private List<EventFamilyDetails>? archive;
    private List<MainStoryEventFamilyDetails>? seasons;
    private Task<bool>? activeEventCacheTask;
    private Task<bool>? conquestTowerCacheTask;
    private Dictionary<string, HashSet<string>> storiesUnlocked = [];
    private Dictionary<string, HashSet<string>> storiesWatched = [];

    public EventsService(
        NetworkService network, IncidentalService incidentals, NetworkCacheTimestampService cachedLists,
        StoryEventService stories, PlayerSave save, AccountVariables variables, ReviewQuestion reviews,
        PopupFactory popups, IMessenger messenger, AnswerOrder order)
    {
        (this.order, activeEventCache, conquestCache) = (order, new(order), new(order));
        (networkService, incidentalService, networkCache, storyEventService, this.save, this.variables, this.reviews) =
            (network, incidentals, cachedLists, stories, save, variables, reviews);
        (popupFactory, this.messenger) = (popups, messenger);
        incidentalService.RegisterListener(IncidentalsListener);
    }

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

    /// <summary>Adds a listener, and calls it at once with the present state.</summary>
    public void AddListener(Action<EventsServiceResponse> listener)
    {
        listeners += listener;
        listener(GetLatestResponse());
    }

    public void RemoveListener(Action<EventsServiceResponse> listener) => listeners -= listener;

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
            SeveralStoryEnemy = activeEventCache.SeveralStoryEnemy,
        };
    }

    public void Refresh() => networkCache.Refresh(NetworkCacheUtility.EventsRequest, forced: true);

    /// <summary>Asks for the player's state in the running event, once, unless forced. Calls made meanwhile get the same answer.</summary>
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

    private List<EventDetails> ListOf(EventFamilyDetails family) =>
        family is ActiveEventFamilyDetails running
            ? EventDetails.ToList(running, storiesWatched)
            : EventDetails.ToList(family, storiesWatched, storiesUnlocked);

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
        archive = [.. (response.ArchivedEventFamilies ?? [])
            .Select(x => new EventFamilyDetails(x, storiesUnlocked, storiesWatched) { IsBegun = IsBegun, IsArchived = true })];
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
        if (response.StoriesUnlocked is { } unlocked && order.IsNewest(response, nameof(response.StoriesUnlocked)))
            storiesUnlocked = unlocked;
        if (response.StoriesWatched is { } watched && order.IsNewest(response, nameof(response.StoriesWatched)))
            storiesWatched = watched;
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
        listeners.Tell(state, "the events");
    }

    private static HashSet<string> SetOf(Dictionary<string, HashSet<string>> sets, string family) =>
        sets.TryGetValue(family, out var set) ? set : sets[family] = [];
}
