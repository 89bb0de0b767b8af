using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// The player's missions: their lists in the order of the screen, their progress, and the next one to do. Progress comes with every answer of the server;
/// the game never marks a mission as claimed on its own.
/// </summary>
[GameService]
public sealed partial class MissionService : IClientSideLifetimeCounters, IGameEntryStartAsync, IDisposable,
    IRecipient<LifetimeAchievementClientHandlingMessage>, IRecipient<DailyAchievementClientHandlingMessage>
{
    private readonly PlayerProfile profile;
    private readonly PopupNavigation navigation;
    private readonly NetworkCacheTimestampService networkCacheTimestampService;
    private readonly NetworkService networkService;
    private readonly PopupFactory popupFactory;
    private readonly IMessenger messenger;
    private readonly PackageService packageService;
    private readonly INLInventoryProvider inventory;
    private readonly IModelMultiContainerProvider modelProvider;
    private readonly TimeService timeService;
    private readonly ILogger logger;
    private readonly NotificationBlocks toastBlocks;
    private readonly IEnumerable<IDoor> doors;
    private readonly AnswerOrder answerOrder;
    private readonly Dictionary<LifetimeMissionTask, List<LifetimeMissionClient>> fastLifetimeLookup = [];
    private readonly Dictionary<string, List<LifetimeMissionClient>> fastLifetimeFamilyLookup = [];
    private readonly LatestTask rebuilding = new();
    private Task rebuild = Task.CompletedTask;
    private bool wasInitializing;

    public MissionService(
        PlayerProfile player, PopupNavigation navigation, NetworkCacheTimestampService cachedLists,
        NetworkService network, PopupFactory popups, IMessenger messenger,
        PackageService packages, INLInventoryProvider inventory, IModelMultiContainerProvider models,
        IncidentalService incidentalService, TimeService time, ILogger logger, NotificationBlocks toastBlocks,
        IEnumerable<IDoor> doors, AnswerOrder answerOrder)
    {
        (profile, this.navigation, networkCacheTimestampService, networkService, popupFactory) = (player, navigation, cachedLists, network, popups);
        (this.messenger, packageService, this.inventory, modelProvider, timeService, this.logger, this.toastBlocks, this.doors, this.answerOrder) =
            (messenger, packages, inventory, models, time, logger, toastBlocks, doors, answerOrder);
        IncidentalService = incidentalService;
        messenger.RegisterAll(this);
        incidentalService.RegisterListener(OnIncidental);
    }

    /// <summary>Raised when the lists or the progress have changed.</summary>
    public event Action? OnMissionsChanged;

    public IncidentalService IncidentalService { get; }

    /// <summary>The latest complete list from the server.</summary>
    public MissionsResponse? ListingResponse { get; private set; }

    /// <summary>The player's progress and claimed missions.</summary>
    public MissionsClient? MissionsClient { get; private set; }

    /// <summary>Whether a list has been loaded.</summary>
    public bool IsLoaded { get; private set; }

    /// <summary>The chests along the bar of the day's points.</summary>
    public List<DailyMissionClient>? DailyMissionsActivityPoints { get; private set; }
    public List<DailyMissionClient>? DailyMissions { get; private set; }
    public List<DailyMissionClient>? DailyIAPMissions { get; private set; }

    /// <summary>One mission of each family: the first that hasn't been claimed.</summary>
    public List<LifetimeMissionClient>? LifetimeMissions { get; private set; }
    public List<LimitedMissionPageClient>? LimitedMissionsPages { get; private set; }

    /// <summary>The rewards for busy days, one for each.</summary>
    public List<PackagePayout>? HighActivityRewards { get; private set; }

    private long Now => timeService.NowUTX;

    private bool HasResetPassed => MissionsClient is { } known && (IsPast(known.NextDaily) || IsPast(known.NextIAPReset));

    public Task OnGameStartAsync() => Task.CompletedTask;

    public void Dispose()
    {
        notification.Cancel();
        messenger.UnregisterAll(this);
    }

    /// <summary>Loads today's missions. Screens wait for it before they show any.</summary>
    public async Task InitializeAsync(ResponseHandling handling = ResponseHandling.ShowError)
    {
        var listing = NetworkCacheUtility.MissionsRequest;
        await Wait.Until(() => !networkCacheTimestampService.IsWaitingOnCachedResponse(listing));
        if (HasResetPassed)
            ForceMissionsCacheInvalidation();
        else if (IsLoaded && networkCacheTimestampService.CacheValid(listing))
            return;
        await networkService.Do(listing).ResponseHandling(handling).FetchAsync<MissionsResponse>();
        await rebuild;
    }

    public void StartFetching() => networkCacheTimestampService.Refresh(NetworkCacheUtility.MissionsRequest, forced: false);

    /// <summary>Makes the next call load the list from the server.</summary>
    public void ForceMissionsCacheInvalidation() => networkCacheTimestampService.ForceCacheInvalidation(NetworkCacheUtility.MissionsRequest);

    /// <summary>Whether a time has passed; 0 means that the server hasn't sent it.</summary>
    private bool IsPast(long time) => time != 0 && time < Now;
}
