/*
 * Keeps the seasons and the player's progress, tells listeners of changes, and plays episodes.
 * Answers arrive by two ways, UpdateEvents for the cached list and IncidentalsListener for those
 * to other requests; both end in TakeIn, which stores the progress and notifies. The seasons share
 * the two progress dictionaries with the service, so a change inside a set shows in both. An
 * episode read for the first time waits in newStoriesBeingWatched and is hidden from the watched
 * sets until ClaimAsync has its reward.
 */
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <param name="Seasons">In the order in which they are read; none until the server has told them.</param>
/// <param name="StoriesUnlocked">Names of episodes, by season.</param>
/// <param name="StoriesWatched">The same. An episode belongs to them once its reward is paid.</param>
public sealed record EventsServiceResponse(
    List<MainStoryEventFamilyDetails>? Seasons, Dictionary<string, HashSet<string>> StoriesUnlocked, Dictionary<string, HashSet<string>> StoriesWatched);

/// <summary>Knows the seasons of the story and how far the player has read, and plays an episode from its first line to its reward.</summary>
public sealed class EventsService : IGameEntryStartAsync, IDisposable
{
    private const int MostClaims = 4;

    /// <summary>Behind everything else that happens at the end of a story.</summary>
    private const int EndPriority = 9000;

    private readonly NetworkService networkService;
    private readonly IncidentalService incidentalService;
    private readonly NetworkCacheTimestampService networkCache;
    private readonly StoryEventService storyEventService;
    private readonly PlayerDataService playerDataService;
    private readonly PopupFactory popupFactory;
    private readonly TimeService timeService;
    private readonly IMessenger messenger;
    private readonly ILogger logger;
    private readonly List<Action<EventsServiceResponse>> listeners = [];
    /// <summary>
    /// Episodes begun for the first time, by season. ClaimAsync takes a name out once the reward is
    /// settled; until then GetLatestResponse treats it as unread.
    /// </summary>
    private readonly Dictionary<string, HashSet<string>> newStoriesBeingWatched = [];
    private List<MainStoryEventFamilyDetails>? seasons;
    private Dictionary<string, HashSet<string>> storiesUnlocked = [];
    private Dictionary<string, HashSet<string>> storiesWatched = [];

    public EventsService(
        NetworkService network, IncidentalService incidentals, NetworkCacheTimestampService cachedLists, StoryEventService stories, PlayerDataService playerData,
        PopupFactory popups, TimeService time, IMessenger messenger, ILogger logger)
    {
        (networkService, incidentalService, networkCache, storyEventService, playerDataService) = (network, incidentals, cachedLists, stories, playerData);
        (popupFactory, timeService, this.messenger, this.logger) = (popups, time, messenger, logger);
        incidentalService.RegisterListener(IncidentalsListener);
    }

    public Task OnGameStartAsync()
    {
        // Asks for the list at once; later answers come to UpdateEvents as well.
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
        // A listener added twice is called twice, so each AddListener needs its own
        // RemoveListener.
        listeners.Add(listener);
        listener(GetLatestResponse());
    }

    public void RemoveListener(Action<EventsServiceResponse> listener) => listeners.Remove(listener);

    /// <summary>
    /// Changes state as well as reading it: names are taken out of the stored sets themselves. If
    /// the server says {A, B} and B is still being read, {A} remains, for the seasons too.
    /// </summary>
    public EventsServiceResponse GetLatestResponse()
    {
        // The server counts an episode as read before its reward has been shown.
        foreach (var (family, names) in newStoriesBeingWatched)
            storiesWatched.GetValueOrDefault(family)?.ExceptWith(names);
        return new(seasons, storiesUnlocked, storiesWatched);
    }

    public void Refresh() => networkCache.Refresh(NetworkCacheUtility.EventsRequest, forced: true);

    public bool HasWatchedStory(string name) => storiesWatched.Values.Any(x => x.Contains(name));

    /// <summary>Ends when the player is back from the episode and has its reward, or when it can't be played.</summary>
    public async Task DoVisualNovelViewAsync(EventDetails episode)
    {
        var request = new EventsRequest { WatchedEventFamily = episode.FamilyName, WatchedEvent = episode.Name };
        // True also when the season has no watched set yet. A second reading isn't put on the
        // waiting list and claims nothing.
        var isFirst = storiesWatched.GetValueOrDefault(episode.FamilyName)?.Contains(episode.Name) != true;
        if (isFirst)
            SetOf(newStoriesBeingWatched, episode.FamilyName).Add(episode.Name);
        // An episode that isn't unlocked yet is reported to the server first, and without a good
        // answer it doesn't start. An unlocked one starts without a request.
        if (storiesUnlocked.GetValueOrDefault(episode.FamilyName)?.Contains(episode.Name) != true && await SendAsync(request) is null)
            return;
        if (await storyEventService.StartStoryAsync(episode.Name) is not { } presenter)
            return;

        // Loads the next episode while this one plays, without waiting for it.
        storyEventService.LoadNextStoryAsync(GetNextEventName(episode)).Forget();
        // Stays null if the script isn't played to its end or the closing popup doesn't open. Then
        // there is no notification and no review prompt.
        Task? end = null;
        presenter.AddBeforeScriptComplete(EndPriority, async () =>
        {
            if (await ToBeContinuedView.ShowAsync(popupFactory, () => isFirst ? ClaimAsync(request) : Task.CompletedTask) is not { } view)
                return;
            // The story closes behind the popup, its music stays.
            storyEventService.CurrentAudioScope.AddOwner(view.SceneObject);
            // Kept, not awaited: waiting here would hold up the end of the script until the popup
            // is closed.
            end = view.WaitForExitAsync();
        });
        await presenter.WaitForExitAsync();
        if (end is null)
            return;
        await end;
        // ClaimAsync changes the watched sets without telling anyone, so listeners hear of it
        // here, once the popup is gone.
        NotifyListeners();
        await playerDataService.ShowReviewPrompt();
    }

    private async Task ClaimAsync(EventsRequest request)
    {
        var (family, name) = (request.WatchedEventFamily!, request.WatchedEvent!);
        // The same request as at the start of the episode, now also asking for the reward.
        request.ClaimWatchedEventRewards = true;
        for (var i = 0; i < MostClaims; i++)
        {
            // A failed attempt uses up one of the MostClaims rounds. When they run out, the player
            // is warned and the game restarts.
            if (await SendAsync(request) is not { } response)
                continue;
            if (response.Payout is { } payout && await StoryRewardsLootView.ShowAsync(popupFactory, payout) is { } rewards)
                await rewards.WaitForExitAsync();
            // Both steps are needed. The name must leave the waiting list, or GetLatestResponse
            // would strip it again, and it must be added because an earlier call may have stripped
            // it already.
            newStoriesBeingWatched.GetValueOrDefault(family)?.Remove(name);
            SetOf(storiesWatched, family).Add(name);
            return;
        }
        await popupFactory.ShowWarningPopupOnTopForKeyAsync("StoryCouldNotClaimReward");
        await GameEntryPoint.RestartGameAsync(popupFactory);
    }

    /// <summary>
    /// Gives null for a missing answer, an error and maintenance alike, so callers have one case to
    /// test.
    /// </summary>
    private async Task<EventsResponse?> SendAsync(EventsRequest request) =>
        await networkService.Do(request).IgnoreCache(true).FetchAsync<EventsResponse>() is { IsErroredOrMaintenance: false } response ? response : null;

    /// <summary>Across seasons; none after the last.</summary>
    private string? GetNextEventName(EventDetails episode) =>
        (seasons ?? []).SkipWhile(x => x.Name != episode.FamilyName).SelectMany(static x => x.Events).Skip((int)episode.EpisodeNumber).FirstOrDefault()?.Name;

    private void UpdateEvents(EventsResponse response)
    {
        if (response.IsErroredOrMaintenance)
            return;
        // Built with the old dictionaries; TakeIn then gives every season the new ones, so the
        // seasons must be set before it is called.
        seasons = [.. (response.MainStoryEventFamilies ?? []).Select(x => new MainStoryEventFamilyDetails(x, storiesUnlocked, storiesWatched))];
        TakeIn(response);
    }

    private void IncidentalsListener(GameResponse response)
    {
        // Takes over the progress alone and leaves the list of seasons as it is.
        if (response is EventsResponse { IsErroredOrMaintenance: false } news)
            TakeIn(news);
    }

    private void TakeIn(EventsResponse response)
    {
        // An answer that leaves out a dictionary keeps the one known before.
        storiesUnlocked = response.StoriesUnlocked ?? storiesUnlocked;
        storiesWatched = response.StoriesWatched ?? storiesWatched;
        foreach (var season in seasons ?? [])
            (season.StoriesUnlocked, season.StoriesWatched) = (storiesUnlocked, storiesWatched);
        NotifyListeners();
    }

    private void NotifyListeners()
    {
        // Must come before the check of the seasons: it removes episodes still being read from the
        // sets that the check looks at.
        var state = GetLatestResponse();
        if (seasons?.Exists(x => x.IsNewOrAvailable(timeService.NowUTX)) == true)
            messenger.Send(new NotificationBubbleMessage(NotificationFlags.StoryEvent));
        else
            messenger.Send(new NotificationBubbleViewedMessage(NotificationFlags.StoryEvent));
        // Goes through a copy, since a listener may add or remove listeners while it is called.
        foreach (var listener in listeners.ToArray())
        {
            try
            {
                listener(state);
            }
            catch (Exception e)
            {
                // One failing listener doesn't keep the others from hearing the news.
                logger.LogException(e);
            }
        }
    }

    /// <summary>
    /// Stores the new set in the dictionary, so what the caller adds to it is kept.
    /// </summary>
    private static HashSet<string> SetOf(Dictionary<string, HashSet<string>> sets, string family) =>
        sets.TryGetValue(family, out var set) ? set : sets[family] = [];
}

internal sealed class StoriesModule : IServiceModule
{
    /// <summary>
    /// One instance for the whole game, because listeners and episodes awaiting their reward are
    /// held in it.
    /// </summary>
    public void Register(ServiceSlots slots) => slots.Singleton<EventsService>();
}
