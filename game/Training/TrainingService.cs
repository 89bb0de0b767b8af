using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;

namespace Nightlore;

/// <summary>
/// Everything that changes a character goes through here: a screen shows the step at once, in an open transaction, and hands both over.
/// </summary>
/// <example><code>
/// var transaction = inventory.BeginTransaction("level up");
/// if (transaction.Consume(price))
///     training.AddRequest&lt;ImproveCharacterRequest, ImproveResponse&gt;(request, transaction); // which owns it from now on
/// </code></example>
[GameService]
public sealed partial class TrainingService : IGameEntryStartAsync, ITrainingSubject, IDisposable
{
    private const string Tag = nameof(TrainingService);

    private readonly IncidentalService incidentalService;
    private readonly PlayerDataService playerData;
    private readonly PlayerProfile player;
    private readonly OwnedThings ownedThings;
    private readonly PlayerInventoryProvider inventory;
    private readonly IMessenger messenger;
    private readonly IClientSideLifetimeCounters? missionService;
    private readonly IPopupFactory popupFactory;

    public TrainingService(
        IPopupFactory popupFactory, INetworkService network, ILogger logger, IncidentalService incidentalService,
        PlayerDataService playerData, PlayerProfile player, OwnedThings owned,
        PlayerInventoryProvider inventory, IMessenger messenger, IModelMultiContainerProvider modelProvider, IEnumerable<IClientSideLifetimeCounters> missions)
    {
        (this.popupFactory, Network, Logger, this.incidentalService, this.playerData, this.player, this.ownedThings) = (popupFactory,
            network, logger, incidentalService, playerData, player, owned);
        (this.inventory, this.messenger, ModelProvider, missionService) = (inventory, messenger, modelProvider, missions.LastOrDefault());
        incidentalService.RegisterPostListener(ReceiveIncidentals);
        inventory.OnMobChanged += OnMobChanged;
        inventory.OnChanged += ForgetFreeGear;
    }

    /// <summary>Each step that the server has confirmed.</summary>
    public event Action<GameResponse>? OnSyncData;

    /// <summary>All steps are confirmed, or taken back.</summary>
    public event Action? OnResponseSuccess;

    /// <summary>A step was refused or lost, and it and all later ones are taken back. Without a text the server had a known reason.</summary>
    public event Action<string?>? OnError;

    public INetworkService Network { get; }
    public ILogger Logger { get; }
    public IModelMultiContainerProvider ModelProvider { get; }

    /// <summary>Sub-screens set it while they are open, so that the screens below leave their red dots alone.</summary>
    public bool BlockNotificationBubbles { get; set; }

    public Task OnGameStartAsync()
    {
        started.TrySetResult();
        return Task.CompletedTask;
    }

    /// <summary>To be awaited whenever the training screen loads: without the bonds, no power is right.</summary>
    public Task InitializeAsync() => Network.Do(NetworkCacheUtility.RelationshipsRequest).FetchAsync<RelationshipsResponse>();

    public void Dispose()
    {
        incidentalService.UnregisterPostListener(ReceiveIncidentals);
        inventory.OnMobChanged -= OnMobChanged;
        inventory.OnChanged -= ForgetFreeGear;
        deltaCTS.Cancel();
        cts.Cancel();
    }
}
