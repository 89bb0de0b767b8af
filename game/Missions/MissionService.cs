using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// The player's missions: what the server lists and counts, in the order in which screens show it, and the one to do next.
/// Progress comes with every answer of the server; nothing here marks a mission as claimed by itself.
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
    private readonly Dictionary<LifetimeMissionTask, List<LifetimeMissionClient>> fastLifetimeLookup = [];
    private readonly Dictionary<string, List<LifetimeMissionClient>> fastLifetimeFamilyLookup = [];
    private readonly LatestTask rebuilding = new();
    private Task rebuild = Task.CompletedTask;
    private bool wasInitializing;

    public MissionService(
        PlayerProfile player, PopupNavigation navigation, NetworkCacheTimestampService cachedLists, NetworkService network, PopupFactory popups, IMessenger messenger,
        PackageService packages, INLInventoryProvider inventory, IModelMultiContainerProvider models,
        IncidentalService incidentalService, TimeService time, ILogger logger, NotificationBlocks toastBlocks,
        IEnumerable<IDoor> doors)
    {
        (profile, this.navigation, networkCacheTimestampService, networkService, popupFactory) = (player, navigation, cachedLists, network, popups);
        (this.messenger, packageService, this.inventory, modelProvider, timeService, this.logger, this.toastBlocks, this.doors) = (messenger, packages, inventory, models, time, logger, toastBlocks, doors);
        IncidentalService = incidentalService;
        messenger.RegisterAll(this);
        incidentalService.RegisterListener(OnIncidental);
    }

    /// <summary>The lists or the progress are new.</summary>
    public event Action? OnMissionsChanged;

    public IncidentalService IncidentalService { get; }

    /// <summary>The last complete listing.</summary>
    public MissionsResponse? ListingResponse { get; private set; }

    /// <summary>What the player has counted and claimed.</summary>
    public MissionsClient? MissionsClient { get; private set; }

    /// <summary>A listing has been applied.</summary>
    public bool IsLoaded { get; private set; }

    /// <summary>The chests along the bar of the day's points.</summary>
    public List<DailyMissionClient>? DailyMissionsActivityPoints { get; private set; }
    public List<DailyMissionClient>? DailyMissions { get; private set; }
    public List<DailyMissionClient>? DailyIAPMissions { get; private set; }

    /// <summary>One of each family: the first that isn't claimed.</summary>
    public List<LifetimeMissionClient>? LifetimeMissions { get; private set; }
    public List<LimitedMissionPageClient>? LimitedMissionsPages { get; private set; }

    /// <summary>One for each step.</summary>
    public List<PackagePayout>? HighActivityRewards { get; private set; }

    private long Now => timeService.NowUTX;

    private bool HasResetPassed => MissionsClient is { } known && (IsPast(known.NextDaily) || IsPast(known.NextIAPReset));

    public Task OnGameStartAsync() => Task.CompletedTask;

    public void Dispose()
    {
        notification.Cancel();
        messenger.UnregisterAll(this);
    }

    /// <summary>Ends when the missions are those of today. Screens wait for it before they show any.</summary>
    public async Task InitializeAsync()
    {
        var listing = NetworkCacheUtility.MissionsRequest;
        await Wait.Until(() => !networkCacheTimestampService.IsWaitingOnCachedResponse(listing));
        if (HasResetPassed)
            ForceMissionsCacheInvalidation();
        else if (IsLoaded && networkCacheTimestampService.CacheValid(listing))
            return;
        await networkService.Do(listing).ResponseHandling(ResponseHandling.ShowError).FetchAsync<MissionsResponse>();
        await rebuild;
    }

    public void StartFetching() => networkCacheTimestampService.Refresh(NetworkCacheUtility.MissionsRequest, forced: false);

    /// <summary>The next look at the list asks the server.</summary>
    public void ForceMissionsCacheInvalidation() => networkCacheTimestampService.ForceCacheInvalidation(NetworkCacheUtility.MissionsRequest);

    /// <summary>A time that nobody has told yet hasn't passed.</summary>
    private bool IsPast(long time) => time != 0 && time < Now;
}
