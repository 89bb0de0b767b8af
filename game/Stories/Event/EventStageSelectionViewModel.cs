/*
 * Offers the floors of the running event and carries out what the player picks. EventsService
 * pushes its state into UpdateEvents, which sets Details and the enemies, and the shown values are
 * derived from those. A challenge goes through Ask, which opens the fight screen with DoStageAsync
 * as its callback, while an investigation calls DoStageAsync directly with 0 floors.
 * IsDoingRequest blocks a second stage until the first has ended, its replay included.
 */
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The floors of the running event: the next enemy, the price of a challenge, and the fight itself.</summary>
public sealed partial class EventStageSelectionViewModel(
    IModelMultiContainerProvider catalogue, INLInventoryProvider inventory, IPopupFactory popupFactory,
    PlayerSave save, Refills refills, INetworkService networkService,
    EventsService eventsService) : StaminaViewModelBase(refills)
{
    private const int LineupsShown = 4;
    private const string Backdrop = "uibg_battlestreet";

    private int extraFloorsToChallenge;

    /// <summary>Leads those who come when several floors are one fight.</summary>
    private MonsterInstance? severalEnemy;

    [ObservableProperty]
    [NotifyPropertyChangedFor(
        nameof(BonusMobs), nameof(Floor), nameof(IsPlayable), nameof(MaxBonusPercent), nameof(ShowInvestigate), nameof(InvestigateFloor),
        nameof(ChallengeFloor), nameof(ChallengeFloor10), nameof(ChallengePoints), nameof(InvestigatePoints), nameof(SeveralPoints),
        nameof(StaminaFloorCost), nameof(StaminaFiveFloorsCost), nameof(CurrentPoints))]
    private ActiveEventFamilyDetails? details;

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(IsPlayable))]
    private bool isDoingRequest;

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(NextEnemyImage), nameof(NextEnemyNameKey), nameof(NextEnemyLevel))]
    private MonsterInstance? nextEnemy;

    /// <summary>
    /// False while no event is known, and during a request.
    /// </summary>
    public bool IsPlayable => Details?.IsPlayable == true && !IsDoingRequest;

    /// <summary>The highest one that was won.</summary>
    public long Floor => Details?.StoryFloor ?? 0;
    public long CurrentPoints => Math.Max(0, Details?.CurrentPoints ?? 0);
    public long InvestigateFloor => Floor;
    public bool ShowInvestigate => Floor > 0;
    /// <summary>
    /// With 12 floors won, 12 can be investigated and 13 is the next to challenge.
    /// </summary>
    public long ChallengeFloor => Floor + 1;
    public int ChallengePoints => Tables.EventPoints(ChallengeFloor);
    public int InvestigatePoints => Tables.EventVisitPoints(Floor);
    /// <summary>
    /// With 12 floors won and 3 to challenge, this adds the points of floors 13, 14 and 15;
    /// ChallengeFloor10 is then 15.
    /// </summary>
    public int SeveralPoints => Enumerable.Range(1, extraFloorsToChallenge).Sum(x => Tables.EventPoints(Floor + x));
    public long ChallengeFloor10 => Floor + extraFloorsToChallenge;
    public float MaxBonusPercent => Details?.MaxBonusPercent ?? 0;
    public List<BonusItemData> BonusMobs => Details?.BonusMobs(catalogue, inventory) ?? [];
    public int StaminaFloorCost => Details?.StaminaCosts ?? 0;
    public int StaminaFiveFloorsCost => Details?.StaminaCostsMultiple ?? 0;
    public int StaminaInvestigationCost => Tables.EVENT_STAM_INVESTIGATE_COST;
    public string? NextEnemyImage => NextEnemy?.Monster?.SpriteFullSizeAddress();
    public string? NextEnemyNameKey => NextEnemy?.Monster?.NameKey;
    public long NextEnemyLevel => NextEnemy is null ? 0 : Tables.CharLevel(NextEnemy.Xp);

    public void Initialize(int extraFloors)
    {
        // Must come before AddListener, which calls UpdateEvents at once: setting Details there
        // announces SeveralPoints and ChallengeFloor10, and both read this number.
        extraFloorsToChallenge = extraFloors;
        eventsService.AddListener(UpdateEvents);
        eventsService.InitializeActiveEventDetailsAsync(force: false).Forget();
    }

    public override void OnViewModelDestroyed()
    {
        base.OnViewModelDestroyed();
        // The service holds on to its listeners, so without this it would go on calling a
        // destroyed view model.
        eventsService.RemoveListener(UpdateEvents);
    }

    public void OpenBonus()
    {
        if (Details is not null)
            EventStageBonusView.Show(Details, popupFactory);
    }

    public void DoInvestigate() => DoStageAsync(0).Forget();

    public void DoChallenge() => Ask(1, NextEnemy);

    /// <summary>
    /// Falls back to the next single enemy until the service has named one for several floors.
    /// </summary>
    public void DoChallengeMultiple() => Ask(extraFloorsToChallenge, severalEnemy ?? NextEnemy);

    private void Ask(int floors, MonsterInstance? enemy)
    {
        // The order matters: CanAfford opens a popup when stamina is short, so it is asked last,
        // when a fight is otherwise possible.
        if (enemy is not null && IsPlayable && CanAfford(floors))
            FightScreens.Ask(popupFactory, enemy, () => DoStageAsync(floors).Forget(), save, LineupsShown, Backdrop, PlatoonType.Main);
    }

    private async Task DoStageAsync(int floors)
    {
        // Checked again because time passes between Ask and the player's confirmation, and because
        // investigations come here without Ask.
        if (!IsPlayable || !CanAfford(floors))
            return;
        IsDoingRequest = true;
        try
        {
            // Read before the request, since an update may replace Details while it runs. With 120
            // before and 150 in the answer, the popup shows 30.
            var before = CurrentPoints;
            var response = await networkService.Do(new EventsRequest { ChallengeEventFloors = floors }).IgnoreCache(true).FetchAsync<EventsResponse>();
            // Also true for a missing answer. The player then sees neither fight nor points, and
            // the finally block makes the stage playable again.
            if (response is not { IsErroredOrMaintenance: false })
                return;
            // Without a replay, or if its screen doesn't open, the points are shown straight away.
            if (FightScreens.FindFight(response) is { } replay && await FightScreens.ShowAsync(popupFactory, replay, response.Payout) is { } battle)
            {
                await battle.WaitForExitAsync();
                await battle.Departure;
            }
            EventPointsView.Show(popupFactory, Math.Max(0, response.ActiveEventPoints - before));
            UpdateStamina();
        }
        finally
        {
            IsDoingRequest = false;
        }
    }

    private bool CanAfford(int floors)
    {
        // Not a mere test: when stamina is short, it also opens the refill popup.
        if (Stamina >= Tables.EventStaminaCost(floors))
            return true;
        popupFactory.ShowPopupOnTopAsync<RefillStaminaView>().Forget();
        return false;
    }

    private void UpdateEvents(EventsServiceResponse state)
    {
        Details = state.ActiveEventFamilyDetails?.Copy();
        // An update without an enemy keeps the one known before.
        severalEnemy = Known(state.SeveralStoryEnemy) ?? severalEnemy;
        NextEnemy = Known(state.NextStoryEnemy) ?? NextEnemy;
    }

    private MonsterInstance? Known(MonsterInstance? enemy)
    {
        // Done before the enemy is assigned, because its image and name are read from Monster.
        enemy?.CacheSingleton(catalogue.GetProvider<Monster>());
        return enemy;
    }
}
