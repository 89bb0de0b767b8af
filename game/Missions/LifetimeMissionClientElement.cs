/*
 * Presents lifetime missions: the element shows one row, and the provider supplies the list and
 * carries out the claims. A row reads its state from the service through Item, and its Claim hands
 * the row's Index to the provider. The provider looks the mission up again by that index and runs
 * the claim through GuardAsync. Goto needs no provider and goes straight to the service.
 */
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// PictureAddress uses two ranges of enum values, so it depends on the numeric order of
/// LifetimeMissionTask: a member placed between the ends of a range gets that range's picture
/// unless an earlier arm names it. Tasks without an arm, and a missing item, get the default
/// picture.
/// </summary>
public sealed class LifetimeMissionClientElement : MissionClientElementT<LifetimeMissionClient>
{
    /// <summary>
    /// Without a service the row counts as neither claimed nor claimable, and its progress is 0.
    /// </summary>
    public override bool IsClaimed => MissionService?.IsClaimed(Item) ?? false;
    public override bool IsClaimable => MissionService?.IsClaimable(Item) ?? false;
    public override bool CanGoto => MissionService?.CanGoto(Item) ?? false;
    public override bool CanDisplayReward => true;
    public override long Progress => MissionService?.Progress(Item) ?? 0;
    public override long Goal => Item?.Goal ?? 0;
    public override string DescriptionKey => Item?.Description ?? "";
    protected override string? Place => Item?.Popup;

    /// <summary>A picture of what the mission is about.</summary>
    public string PictureAddress => Item?.Task switch
    {
        LifetimeMissionTask.JoinOrCreateGuild => "HouseMedal",
        LifetimeMissionTask.CharLevelIncrease => "ExpSeed",
        LifetimeMissionTask.CharPotIncrease => "PotentialDrinkB",
        LifetimeMissionTask.MaxLimitBreakOnChar => "LimBreakFruit",
        LifetimeMissionTask.ArenaFight => "PrizeMoney",
        LifetimeMissionTask.SetCardsInDeck => "PropChessboard",
        LifetimeMissionTask.OwnChar => "MainGachaTicket",
        LifetimeMissionTask.OwnPC => "SelectPostCardPackA",
        LifetimeMissionTask.LinkBonusActivate => "Mail",
        LifetimeMissionTask.PlayerRank => "RankExp",
        LifetimeMissionTask.MaxPower => "Strength",
        LifetimeMissionTask.LoginDays => "LuckyLantern",
        LifetimeMissionTask.MaxHistoryLevel => "BottledHistoryLight",
        LifetimeMissionTask.MaxArcaneLevel => "ArcaneLight",
        LifetimeMissionTask.PCPeculiarLevelIncrease => "PeculiarDust",
        LifetimeMissionTask.GemExchange => "GemFragment",
        LifetimeMissionTask.ReceiveGemLevel => "GemEmber",
        LifetimeMissionTask.EquippedGuardianSpirits or LifetimeMissionTask.OwnGuardianSpirits => "SpiritCandle",
        LifetimeMissionTask.GaurdianSpiritLevelIncrease => "SpiritKettle",
        LifetimeMissionTask.EquipXAccessories => "RuneNeck",
        >= LifetimeMissionTask.EquipXAccessoryRarityCLevel10 and <= LifetimeMissionTask.EquipXAccessoryRarityALevel100 => "AdamantiteRing",
        >= LifetimeMissionTask.EquipXGemLevel1 and <= LifetimeMissionTask.EquipXGemLevel6 => "GemTide",
        _ => "TotalStones",
    };

    public override void OnUpdated()
    {
        base.OnUpdated();
        // PictureAddress is computed from Item and has no setter to announce a change, so bindings
        // must be told here when the row gets other data.
        OnPropertyChanged(nameof(PictureAddress));
    }

    /// <summary>
    /// Does nothing if the row belongs to another kind of provider, because the cast then gives
    /// null.
    /// </summary>
    [Wired]
    public override void Claim() => (MissionsContentProvider as LifetimeMissionsClientContentProvider)?.ClaimAsync(Index).Forget();

    [Wired]
    public override void Goto() => MissionService?.Goto(Item);
}

/// <summary>The next mission of each family.</summary>
[DefaultListElement(typeof(LifetimeMissionClientElement))]
public sealed class LifetimeMissionsClientContentProvider : MissionsClientContentProviderT<LifetimeMissionClient>
{
    protected override bool CanClaimAll => MissionService.CanClaimAllLifetime;

    public override string? GetKey(int index) => ItemAt(index)?.Name;
    public override bool IsClaimed(int index) => MissionService.IsClaimed(ItemAt(index));
    public override float GetProgressNormalized(int index) => MissionService.ProgressNormalized(ItemAt(index));

    /// <summary>
    /// Gives null when no mission is found at the index, without asking the service.
    /// </summary>
    public override async Task<PackagePayout?> GetRewardAsync(int index) =>
        ItemAt(index) is { } mission ? await MissionService.GetRewardPackageAsync(mission) : null;

    /// <summary>
    /// The mission is captured before the claim starts, so the delegate claims that one even if the
    /// list changes meanwhile.
    /// </summary>
    public Task ClaimAsync(int index) =>
        ItemAt(index) is { } mission ? GuardAsync(ClaimOneAsync(index, () => MissionService.ClaimAsync(mission))) : Task.CompletedTask;

    /// <summary>
    /// Every row passes the predicate, and the service claims them in a single call.
    /// </summary>
    [Wired]
    public override void ClaimAll() => GuardAsync(FoldAndClaimAsync(static _ => true, MissionService.ClaimAllLifetimeMissionsAsync)).Forget();
}
