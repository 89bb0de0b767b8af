using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// The signed-in player: account, local save, and all that the server has told of what the player is and owns.
/// Nothing but the server's word changes what is owned; what a screen only promises to spend lies in the inventory's transactions.
/// </summary>
[GameEntryPointInitializeAfter(typeof(JsonInvalidationService))]
[GameEntryPointInitializeAfter(typeof(IEngineLocalization))]
[GameService]
public sealed partial class PlayerDataService
    : IGameEntryPointInitializerAsync, IMonsterInstanceDataProvider, ITickable, IPlayerNameInputHandler, IGameEntryStartAsync, IStartAccount, IShellPlayer, IDisposable
{
    private const string Tag = nameof(PlayerDataService);

    private readonly Host host = Host.Current;
    private readonly IModelContainerProvider<Monster> monsters = null!;
    private readonly IModelContainerProvider<PostCard> postCards = null!;
    private readonly IModelContainerProvider<Spirit> spirits = null!;
    private readonly NetworkCacheTimestampService timestamps = null!;
    private readonly ILogger logger = null!;
    private readonly NetworkService networkService = null!;
    private readonly IncidentalService incidentalService = null!;
    private readonly IAudioManager audioManager = null!;
    private readonly IDataStoreService dataStore = null!;
    private readonly IMessenger messenger = null!;
    private readonly TimeService timeService = null!;
    private readonly ShardService shardService = null!;
    private readonly IPopupFactory popupFactory = null!;
    private readonly JsonInvalidationService jsonInvalidationService = null!;
    private readonly PlayerSave save = null!;
    private readonly SignIn signIn = null!;
    private readonly ClusterService clusterService = null!;
    private readonly ICrashReporting? crashReporting;
    private readonly OwnedThings owned;
    private readonly HouseMembership house = null!;
    private readonly Refills refills = null!;

    /// <summary>A player without account or server: only what is put into it.</summary>
    public PlayerDataService() => owned = new();

    public PlayerDataService(
        IModelContainerProvider<Monster> monsters, IModelContainerProvider<PostCard> postCards, IModelContainerProvider<Spirit> spirits,
        NetworkCacheTimestampService timestamps, ILogger logger, NetworkService networkService, IncidentalService incidentalService,
        IAudioManager audioManager, IBattleStatPresetProvider battleStats, IDataStoreService dataStore, IMessenger messenger, TimeService timeService,
        ShardService shardService, IPopupFactory popupFactory, JsonInvalidationService jsonInvalidationService, PlayerSave save, SignIn signIn, ClusterService clusterService,
        OwnedThings owned, Refills refills, HouseMembership house, ICrashReporting? crashReporting = null)
    {
        (this.monsters, this.postCards, this.spirits, this.timestamps) = (monsters, postCards, spirits, timestamps);
        (this.logger, this.networkService, this.incidentalService) = (logger, networkService, incidentalService);
        (this.audioManager, BattleStats, this.dataStore, this.messenger) = (audioManager, battleStats, dataStore, messenger);
        (this.timeService, this.shardService, this.popupFactory, this.jsonInvalidationService) = (timeService, shardService, popupFactory, jsonInvalidationService);
        (this.save, this.signIn) = (save, signIn);
        (this.clusterService, this.crashReporting) = (clusterService, crashReporting);
        (this.owned, this.refills, this.house) = (owned, refills, house);

        incidentalService.RegisterListener(ReceiveCollectionData);
        incidentalService.RegisterPostListener(TellReceived);
        messenger.Register<PlayerDataService, NetworkGetRestoreCodeMessageAsync>(this, static (x, message) => message.Reply(x.RCode!));
        messenger.Register<PlayerDataService, NetworkGetAdidMessageAsync>(this, static (_, message) => message.Reply(GetAdidAsync()));
    }

    public IBattleStatPresetProvider BattleStats { get; init; } = null!;

    public string? Uid => LocalSaveData?.Uid;
    public string? Clid => LocalSaveData?.Clid;

    /// <summary>The code with which the player finds this account again on another device.</summary>
    public string? RCode => LocalSaveData?.Rcode;

    /// <summary>An answer that told something of what the player is or owns is taken in.</summary>
    public event Action? OnReceived;

    public void Tick()
    {
        refills.Tick();
        UpdatePlayTime();
        CatchUpAfterUnansweredCalls();
    }

    public void Dispose()
    {
        messenger?.UnregisterAll(this);
        incidentalService?.UnregisterListener(ReceiveCollectionData);
        incidentalService?.UnregisterListener(ReceiveSyncData);
        incidentalService?.UnregisterPostListener(TellReceived);
        dataStore?.RemoveHandler(DataStore_TryGetValue);
    }

    private void TellReceived(GameResponse response)
    {
        var news = response.Incidentals;
        var isNews = news is not
        {
            Users: null, TotalPower: null, Ownership: null, Mobs: null, PostCards: null, Accessories: null, SubAccessories: null, Spirits: null, CommonEQ: null, DeletedThings: null,
        };
        if (isNews || Belonging.All.Any(x => x.In(news) is not null))
            OnReceived?.Invoke();
    }
}
