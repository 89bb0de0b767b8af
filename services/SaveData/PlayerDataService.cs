using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// The session of the signed-in player: it logs in, passes the server's data to the player's parts, and asks anew for what may have been missed.
/// Only the server's answers change what is owned; what a screen only promises to spend is in the inventory's transactions.
/// </summary>
[GameEntryPointInitializeAfter(typeof(JsonInvalidationService))]
[GameEntryPointInitializeAfter(typeof(IEngineLocalization))]
[GameService]
public sealed partial class PlayerDataService
    : IGameEntryPointInitializerAsync, IMonsterInstanceDataProvider, ITickable, IPlayerNameInputHandler,
        IGameEntryStartAsync, IStartAccount, IShellPlayer, IDisposable
{
    private const string Tag = nameof(PlayerDataService);

    private readonly Host host = Host.Current;
    private readonly PlayerParts parts;
    private readonly PlayerProfile profile;
    private readonly OwnedThings owned;
    private readonly HouseMembership house;
    private readonly Refills refills;
    private readonly SignIn signIn;
    private readonly IModelMultiContainerProvider catalogues;
    private readonly NetworkCacheTimestampService timestamps;
    private readonly NetworkService networkService;
    private readonly IncidentalService incidentalService;
    private readonly JsonInvalidationService jsonInvalidationService;
    private readonly IPopupFactory popupFactory;
    private readonly IAudioManager audioManager;
    private readonly IDataStoreService dataStore;
    private readonly IMessenger messenger;
    private readonly ILogger logger;
    private readonly ICrashReporting? crashReporting;

    public PlayerDataService(
        PlayerParts parts, SignIn signIn, IModelMultiContainerProvider catalogues,
        NetworkCacheTimestampService timestamps, NetworkService networkService, IncidentalService incidentalService,
        JsonInvalidationService jsonInvalidationService, IPopupFactory popupFactory, IAudioManager audioManager,
        IDataStoreService dataStore, IMessenger messenger, ILogger logger,
        ICrashReporting? crashReporting = null)
    {
        (this.parts, profile, owned, house, refills) = (parts, parts.Profile, parts.Owned, parts.House, parts.Refills);
        (this.signIn, this.catalogues, this.timestamps, this.networkService) = (signIn, catalogues, timestamps, networkService);
        (this.incidentalService, this.jsonInvalidationService, this.popupFactory) = (incidentalService, jsonInvalidationService, popupFactory);
        (this.audioManager, this.dataStore, this.messenger, this.logger, this.crashReporting) = (audioManager, dataStore, messenger, logger, crashReporting);

        incidentalService.RegisterListener(ReceiveCollectionData);
        incidentalService.RegisterPostListener(TellReceived);
        messenger.Register<PlayerDataService, NetworkGetRestoreCodeMessageAsync>(this, static (x, message) => message.Reply(x.RCode!));
        messenger.Register<PlayerDataService, NetworkGetAdidMessageAsync>(this, static (_, message) => message.Reply(GetAdidAsync()));
    }

    public void Tick()
    {
        refills.Tick();
        house.Tick();
        parts.Played.Tick();
        CatchUpAfterUnansweredCalls();
    }

    public void Dispose()
    {
        messenger.UnregisterAll(this);
        incidentalService.UnregisterListener(ReceiveCollectionData);
        incidentalService.UnregisterListener(ReceiveSyncData);
        incidentalService.UnregisterPostListener(TellReceived);
        dataStore.RemoveHandler(DataStore_TryGetValue);
    }

    private void TellReceived(GameResponse response)
    {
        var news = response.Incidentals;
        var isNews = news is not
        {
            Users: null, TotalPower: null, Ownership: null, Mobs: null, PostCards: null, Accessories: null, SubAccessories: null,
            Spirits: null, CommonEQ: null, DeletedThings: null,
        };
        if (isNews || Belonging.All.Any(x => x.In(news) is not null))
            owned.TellReceived();
    }
}
