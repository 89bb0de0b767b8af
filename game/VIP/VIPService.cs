/*
 * Loads the player's loyalty data on demand, claims chests and deals, and sends the messages
 * behind the red dots. Public calls first go through InitializeVIPDataAsync where they need
 * current data; it asks the server again after a day's reset or a change of level. Claims change
 * the kept records at once, and KeepDeals carries those records over into later answers. Logins
 * and answers that mention the player start a delayed refresh in the background, which also waits
 * for the game's start.
 */
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// The player's loyalty: a chest every day, and deals that can each be taken once. Spending stones raises the level. The server's data stay valid until
/// the next day or level.
/// </summary>
[GameService]
public sealed class VIPService : ILoyaltyDeals, IRecipient<LoginRefreshedMessage>, IGameEntryStartAsync, IDisposable
{
    /// <summary>
    /// In milliseconds.
    /// </summary>
    private const int DotDelay = 1000;

    private readonly INetworkService networkService;
    private readonly PlayerProfile player;
    private readonly ShardService shards;
    private readonly TimeService time;
    private readonly IPopupFactory popupFactory;
    private readonly PackageService packages;
    private readonly IMessenger messenger;
    private readonly INLInventoryProvider inventory;
    private readonly IncidentalService incidentalService;
    private readonly ILocalization localization;
    private readonly IModelMultiContainerProvider catalogue;
    private readonly AnswerOrder answerOrder;
    /// <summary>
    /// Lets one load run at a time.
    /// </summary>
    private readonly FrameTaskSemaphoreSlim gate = new();
    /// <summary>
    /// Completed when the game starts; background refreshes wait for it.
    /// </summary>
    private readonly TaskCompletionSource started = new();
    /// <summary>
    /// The server time of the next reset, from which the data count as old. 0 forces a new load.
    /// </summary>
    private long freshUntil;
    /// <summary>
    /// The player's level when the data were requested, not when they arrived.
    /// </summary>
    private int levelOfData;

    public VIPService(
        INetworkService network, PlayerProfile player, ShardService shards, TimeService time,
        IPopupFactory popups, PackageService packages, IMessenger messenger,
        INLInventoryProvider inventory, IncidentalService incidentals, ILocalization texts, IModelMultiContainerProvider catalogues,
        AnswerOrder answerOrder)
    {
        (networkService, this.player, this.shards, this.time, popupFactory) = (network, player, shards, time, popups);
        (this.packages, this.messenger, this.inventory, incidentalService) = (packages, messenger, inventory, incidentals);
        (localization, catalogue, this.answerOrder) = (texts, catalogues, answerOrder);
        // Both registrations are undone in Dispose.
        incidentalService.RegisterListener(OnIncidentalMessage);
        messenger.RegisterAll(this);
    }

    /// <summary>The server's data; null until they have loaded.</summary>
    public VIPData? VIPData { get; private set; }

    /// <summary>The points as the server last sent them.</summary>
    public int VipPoints { get; private set; }

    private bool IsFresh => VIPData is not null && time.NowUTX < freshUntil && levelOfData == player.VipLevel;

    public Task OnGameStartAsync()
    {
        started.TrySetResult();
        return Task.CompletedTask;
    }

    public void Dispose()
    {
        messenger.UnregisterAll(this);
        incidentalService.UnregisterListener(OnIncidentalMessage);
    }

    /// <summary>Checks the chest of a new day.</summary>
    public void Receive(LoginRefreshedMessage message) => RefreshNotificationAsync(DotDelay).Forget();

    public async Task<VIPData?> GetVIPDataAsync()
    {
        await InitializeVIPDataAsync();
        return VIPData;
    }

    public async Task<bool> IsVipChestClaimableAsync()
    {
        await InitializeVIPDataAsync();
        return CanClaimChest();
    }

    public Task InitializeVIPDataAsync() => InitializeVIPDataAsync(ResponseHandling.ShowError);

    private async Task InitializeVIPDataAsync(ResponseHandling handling)
    {
        if (IsFresh)
            return;
        using var held = await gate.EnterAsync();
        // Checked again inside the gate: a caller that waited there usually finds the data that
        // the one before it has loaded.
        if (IsFresh)
            return;
        // Read before the request. If the level rises or the day ends while the answer is on its
        // way, the data count as old at once and the next call loads them again.
        var (level, nextDay) = (player.VipLevel, shards.UtxOfNextShardReset(player.Shard));
        var response = await networkService.Do(new VIPRequest()).ResponseHandling(handling).FetchGoodAsync<VIPResponse>();
        // After a failure the former data stay, and the next call tries again.
        if (response is not { VIPData: { } news })
            return;
        // Must come before VIPData is replaced, because it compares the answer with the data held
        // until now.
        KeepDeals(news, response);
        (VIPData, levelOfData, freshUntil) = (news, level, nextDay);
        UpdateNotificationDots();
    }

    public bool CanClaimChest() => VIPData?.VipChestClaimable == true;

    /// <summary>Claims the day's chest; returns whether it worked.</summary>
    public async Task<bool> ClaimChestAsync()
    {
        await InitializeVIPDataAsync();
        if (VIPData is not { } data)
            return false;
        if (!data.VipChestClaimable)
        {
            await popupFactory.ShowWarningPopupOnTopForKeyAsync("VIPChestAlreadyClaimed");
            return false;
        }
        if (await networkService.Do(new VIPRequest { Chest = true }).FetchGoodAsync<VIPResponse>() is not { } response)
            return false;
        // The chest opens again each day, so an answer that has been overtaken by a newer one must
        // not close it. VIPData is used instead of data, since a refresh may have replaced the
        // object during the request.
        if (answerOrder.IsNewest(response, nameof(data.VipChestClaimable)))
            VIPData.VipChestClaimable = false;
        messenger.Send(new NotificationBubbleViewedMessage(NotificationFlags.VipDailyChest));
        UpdateNotificationDots();
        await ShowAsync(response.ChestPayout);
        return true;
    }

    /// <summary>
    /// The index is the deal's place in the server's list for that level. Missing data, an unknown
    /// level or an index out of range give null.
    /// </summary>
    public VIPDealServer? GetDealServer(int level, int index) => VIPData?.VipDeals?.GetValueOrDefault(level)?.ElementAtOrDefault(index);

    public VIPDealServer? GetDealServer(int level, string package) => VIPData?.VipDeals?.GetValueOrDefault(level)?.Find(x => x.Pkg == package);

    /// <summary>
    /// Searches all levels, so a package name has to stand for one deal throughout.
    /// </summary>
    public VIPDealServer? GetDealServer(string package) => VIPData?.VipDeals?.Values.SelectMany(static x => x).FirstOrDefault(x => x.Pkg == package);

    public bool IsClaimed(string package) => GetDealServer(package)?.Claimed == true;

    public bool CanClaimOrGet(VIPDealServer? deal) => deal is { Claimed: false } && inventory.GetAmount(InventoryKeys.TotalStones) >= deal.Cost;

    public bool CanClaimOrGet(int level, int index) => CanClaimOrGet(GetDealServer(level, index));

    /// <summary>Lists a deal's contents for the question before paying, such as "2 × Hammer, Suitcase".</summary>
    private async Task<string> NameGoodsAsync(VIPDealServer deal)
    {
        var goods = PackageItemDataContentProvider.ProcessPackagePayout(await packages.GetPackageAsync(deal.Pkg), catalogue);
        return string.Join(", ", goods.Select(x => (x.Quantity > 1 ? $"{x.Quantity:N0} × " : "") + localization.GetLocalizedString(x.NameKey, "UI")));
    }

    /// <summary>Takes a deal; returns whether it worked. The player is asked before paying stones.</summary>
    public async Task<bool> ClaimOrGetAsync(int level, int index)
    {
        if (GetDealServer(level, index) is not { } deal)
            return false;
        // A free deal is taken without a question. For the others the goods are named first, which
        // loads the package.
        if (deal.Cost > 0 && !await popupFactory.ShowConfirmationPopupOnTopForKeyAsync("VIPDealConfirmation", "VIPDealConfirmationConfirm",
            "VIPDealConfirmationCancel", [deal.Cost, await NameGoodsAsync(deal)], kind: QuestionKind.Payment))
        {
            return false;
        }
        // The server knows the deal by level and place, so the lists must keep the order in which
        // they came.
        var request = new VIPRequest { LevelToClaim = level, DealToClaim = index };
        if (await networkService.Do(request).FetchGoodAsync<VIPResponse>() is not { } response)
            return false;
        answerOrder.IsNewest(response, nameof(deal.Claimed), deal.Pkg);
        // This is the record that the screens show. It is still the one in VIPData even if a
        // refresh came during the waits, because KeepDeals puts known records into the new lists.
        deal.Claimed = true;
        messenger.Send(new NotificationBubbleViewedMessage(NotificationFlags.VipDeals));
        UpdateNotificationDots();
        await ShowAsync(response.DealPayout);
        return true;
    }

    public async Task<List<VIPDealsDetails>> BuildVIPDealsTableAsync(int level)
    {
        await InitializeVIPDataAsync();
        if (VIPData?.VipDeals?.GetValueOrDefault(level) is not { Count: > 0 } deals)
            return [];
        // The player may turn the page while the packages load.
        var contents = await packages.GetPackagesDictAsync(deals.ConvertAll(static x => x.Pkg), ResponseHandling.ShowError) ?? [];
        // Keeps the order of the deals, so that a row's place is still the deal's index. A package
        // that wasn't loaded gives a row without contents.
        return deals.ConvertAll(x => new VIPDealsDetails(x, contents.GetValueOrDefault(x.Pkg)));
    }

    public bool HasFreeDeals => AnyFreeDeal(0, Tables.MAX_VIP_LEVEL);

    /// <summary>
    /// Levels that the player hasn't reached don't count, even if they hold free deals.
    /// </summary>
    public bool HasFreeDeal(int level) => level <= player.VipLevel && VIPData?.CountFreeDeals(level) > 0;

    /// <summary>
    /// Looks at the levels before the one shown: for 5 these are 0 to 4, and for 0 there are none.
    /// </summary>
    public bool PreviousDealNotificationDot(int shown) => shown is >= 1 and <= Tables.MAX_VIP_LEVEL && AnyFreeDeal(0, shown - 1);

    /// <summary>
    /// At the highest level the search would start behind its end, so the loop doesn't run and
    /// there is no dot.
    /// </summary>
    public bool NextDealNotificationDot(int shown) => shown is >= 0 and <= Tables.MAX_VIP_LEVEL && AnyFreeDeal(shown + 1, Tables.MAX_VIP_LEVEL);

    /// <summary>Shows red dots for the chest and free deals. They are removed by claiming.</summary>
    public void UpdateNotificationDots()
    {
        // Messages are sent for what can be claimed; nothing here takes a dot away.
        if (CanClaimChest())
            messenger.Send(new NotificationBubbleMessage(NotificationFlags.VipDailyChest));
        if (HasFreeDeals)
            messenger.Send(new NotificationBubbleMessage(NotificationFlags.VipDeals));
    }

    private bool AnyFreeDeal(int first, int last)
    {
        for (var level = first; level <= last; level++)
        {
            if (HasFreeDeal(level))
                return true;
        }
        return false;
    }

    private void OnIncidentalMessage(GameResponse? response)
    {
        // Goes on for answers whose incidentals name this player. Restored answers are left out.
        if (response is null or RestoreResponse || response.Incidentals?.Users?.Exists(x => x.Uid == player.Uid) != true)
            return;
        VipPoints = response.Incidentals.MyVipPoints;
        if (response is SyncResponse)
            CatchUpAsync().Forget();
        else
            RefreshNotificationAsync(DotDelay).Forget();
    }

    /// <summary>An answer was lost, and the server may have given what is still offered here.</summary>
    private async Task CatchUpAsync()
    {
        // Makes the data count as old, so that the refresh below asks the server even on the same
        // day and level.
        freshUntil = 0;
        await RefreshNotificationAsync(DotDelay);
        // The refresh adds dots but removes none, so both are set here to what is now true, on or
        // off.
        messenger.ShowDot(NotificationFlags.VipDailyChest, CanClaimChest());
        messenger.ShowDot(NotificationFlags.VipDeals, HasFreeDeals);
        messenger.Send(new OwnedChangedMessage());
    }

    private async Task RefreshNotificationAsync(int delay)
    {
        if (delay >= 1)
            await Wait.Seconds(delay / 1000.0);
        // The login may end long before the game has loaded all its data.
        await started.Task;
        // Nobody pressed anything for this load, so it passes None where the public calls pass
        // ShowError.
        await InitializeVIPDataAsync(ResponseHandling.None);
        UpdateNotificationDots();
    }

    /// <summary>Keeps the existing records of the deals, which screens are showing, and what has been claimed since this answer was given.</summary>
    private void KeepDeals(VIPData news, VIPResponse response)
    {
        // If a newer answer has already settled the chest, its present state is kept over the one
        // in this answer.
        if (!answerOrder.IsNewest(response, nameof(news.VipChestClaimable)))
            news.VipChestClaimable = CanClaimChest();
        foreach (var deals in news.VipDeals?.Values ?? Enumerable.Empty<List<VIPDealServer>>())
        {
            for (var i = 0; i < deals.Count; i++)
            {
                // Asked for each deal by its package, since a claim concerns one deal and leaves
                // the others to this answer.
                var isNewest = answerOrder.IsNewest(response, nameof(VIPDealServer.Claimed), deals[i].Pkg);
                // A deal not held before keeps the record from the answer.
                if (GetDealServer(deals[i].Pkg) is not { } known)
                    continue;
                (known.Cost, known.Claimed) = (deals[i].Cost, isNewest ? deals[i].Claimed : known.Claimed);
                // The old object takes the place of the new one, so rows built from it go on
                // seeing claims and changes of cost.
                deals[i] = known;
            }
        }
    }

    private async Task ShowAsync(params PackagePayout?[] payouts)
    {
        // The claim that called this ends when the player has left the rewards; without a view
        // there is nothing to wait for.
        if (await RewardsLootView.ShowAsync(popupFactory, payouts) is { } view)
            await view.WaitForExitAsync();
    }
}

/// <summary>A deal and its contents.</summary>
/// <param name="VIPDeal">The service's own record, so that a claim is seen at once.</param>
public sealed record VIPDealsDetails(VIPDealServer VIPDeal, PackagePayout? Icon)
{
    public string Name => VIPDeal.Pkg + "Name";
    public bool HideCost => VIPDeal.Cost == 0;
    public bool HasCost => !HideCost;
}
