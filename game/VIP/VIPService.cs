using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Keeps what loyalty brings: a chest a day, and deals that can be taken once each. Spent stones raise the player's level. The server's data
/// hold until the shard's next day or the player's next level.
/// </summary>
[GameService]
public sealed class VIPService : ILoyaltyDeals, IRecipient<LoginRefreshedMessage>, IGameEntryStartAsync, IDisposable
{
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
    private readonly FrameTaskSemaphoreSlim gate = new();
    private readonly TaskCompletionSource started = new();
    private long freshUntil;
    private int levelOfData;

    public VIPService(
        INetworkService network, PlayerProfile player, ShardService shards, TimeService time, IPopupFactory popups, PackageService packages, IMessenger messenger,
        INLInventoryProvider inventory, IncidentalService incidentals, ILocalization texts, IModelMultiContainerProvider catalogues)
    {
        (networkService, this.player, this.shards, this.time, popupFactory) = (network, player, shards, time, popups);
        (this.packages, this.messenger, this.inventory, incidentalService) = (packages, messenger, inventory, incidentals);
        (localization, catalogue) = (texts, catalogues);
        incidentalService.RegisterListener(OnIncidentalMessage);
        messenger.RegisterAll(this);
    }

    /// <summary>None until the server has told it.</summary>
    public VIPData? VIPData { get; private set; }

    /// <summary>As the player's own news told them last.</summary>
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

    /// <summary>A new day has a new chest.</summary>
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

    public async Task InitializeVIPDataAsync()
    {
        if (IsFresh)
            return;
        await gate.WaitAsync();
        try
        {
            if (IsFresh)
                return;
            var (level, nextDay) = (player.VipLevel, shards.UtxOfNextShardReset(player.Shard));
            var response = await networkService.Do(new VIPRequest()).ResponseHandling(ResponseHandling.ShowError).FetchAsync<VIPResponse>();
            if (response is not { IsErroredOrMaintenance: false, VIPData: { } news })
                return;
            KeepDeals(news);
            (VIPData, levelOfData, freshUntil) = (news, level, nextDay);
            UpdateNotificationDots();
        }
        finally
        {
            gate.Release();
        }
    }

    public bool CanClaimChest() => VIPData?.VipChestClaimable == true;

    /// <summary>True when the player has the chest.</summary>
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
        if (await networkService.Do(new VIPRequest { Chest = true }).FetchAsync<VIPResponse>() is not { IsErroredOrMaintenance: false } response)
            return false;
        data.VipChestClaimable = false;
        messenger.Send(new NotificationBubbleViewedMessage(NotificationFlags.VipDailyChest));
        UpdateNotificationDots();
        await ShowAsync(response.ChestPayout);
        return true;
    }

    public VIPDealServer? GetDealServer(int level, int index) => VIPData?.VipDeals?.GetValueOrDefault(level)?.ElementAtOrDefault(index);

    public VIPDealServer? GetDealServer(int level, string package) => VIPData?.VipDeals?.GetValueOrDefault(level)?.Find(x => x.Pkg == package);

    public VIPDealServer? GetDealServer(string package) => VIPData?.VipDeals?.Values.SelectMany(static x => x).FirstOrDefault(x => x.Pkg == package);

    public bool IsClaimed(string package) => GetDealServer(package)?.Claimed == true;

    public bool CanClaimOrGet(VIPDealServer? deal) => deal is { Claimed: false } && inventory.GetAmount(InventoryKeys.TotalStones) >= deal.Cost;

    public bool CanClaimOrGet(int level, int index) => CanClaimOrGet(GetDealServer(level, index));

    /// <summary>"2 × Hammer, Suitcase": nobody pays for something without a name.</summary>
    private async Task<string> NameGoodsAsync(VIPDealServer deal)
    {
        var goods = PackageItemDataContentProvider.ProcessPackagePayout(await packages.GetPackageAsync(deal.Pkg), catalogue);
        return string.Join(", ", goods.Select(x => (x.Quantity > 1 ? $"{x.Quantity:N0} × " : "") + localization.GetLocalizedString(x.NameKey, "UI")));
    }

    /// <summary>True when the player has what the deal brings. What costs stones is asked first.</summary>
    public async Task<bool> ClaimOrGetAsync(int level, int index)
    {
        if (GetDealServer(level, index) is not { } deal)
            return false;
        if (deal.Cost > 0 && !await popupFactory.ShowConfirmationPopupOnTopForKeyAsync("VIPDealConfirmation", "VIPDealConfirmationConfirm", "VIPDealConfirmationCancel", [deal.Cost, await NameGoodsAsync(deal)]))
            return false;
        var request = new VIPRequest { LevelToClaim = level, DealToClaim = index };
        if (await networkService.Do(request).FetchAsync<VIPResponse>() is not { IsErroredOrMaintenance: false } response)
            return false;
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
        // The player may leaf on meanwhile.
        var contents = await packages.GetPackagesDictAsync(deals.ConvertAll(static x => x.Pkg), ResponseHandling.ShowError) ?? [];
        return deals.ConvertAll(x => new VIPDealsDetails(x, contents.GetValueOrDefault(x.Pkg)));
    }

    public bool HasFreeDeals => AnyFreeDeal(0, Tables.MAX_VIP_LEVEL);

    public bool HasFreeDeal(int level) => level <= player.VipLevel && VIPData?.CountFreeDeals(level) > 0;

    public bool PreviousDealNotificationDot(int shown) => shown is >= 1 and <= Tables.MAX_VIP_LEVEL && AnyFreeDeal(0, shown - 1);

    public bool NextDealNotificationDot(int shown) => shown is >= 0 and <= Tables.MAX_VIP_LEVEL && AnyFreeDeal(shown + 1, Tables.MAX_VIP_LEVEL);

    /// <summary>Raises what waits; only the claims lower it.</summary>
    public void UpdateNotificationDots()
    {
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
        if (response is null or RestoreResponse || response.Incidentals?.Users?.Exists(x => x.Uid == player.Uid) != true)
            return;
        VipPoints = response.Incidentals.MyVipPoints;
        RefreshNotificationAsync(DotDelay).Forget();
    }

    private async Task RefreshNotificationAsync(int delay)
    {
        if (delay >= 1)
            await Wait.Seconds(delay / 1000.0);
        // The login may be over long before all is read that the game has to know.
        await started.Task;
        await InitializeVIPDataAsync();
        UpdateNotificationDots();
    }

    /// <summary>A screen that shows a deal goes on showing the same one.</summary>
    private void KeepDeals(VIPData news)
    {
        foreach (var deals in news.VipDeals?.Values ?? Enumerable.Empty<List<VIPDealServer>>())
        {
            for (var i = 0; i < deals.Count; i++)
            {
                if (GetDealServer(deals[i].Pkg) is not { } known)
                    continue;
                (known.Cost, known.Claimed) = (deals[i].Cost, deals[i].Claimed);
                deals[i] = known;
            }
        }
    }

    private async Task ShowAsync(params PackagePayout?[] payouts)
    {
        if (await RewardsLootView.ShowAsync(popupFactory, payouts) is { } view)
            await view.WaitForExitAsync();
    }
}

/// <summary>A deal and what is in it.</summary>
/// <param name="VIPDeal">The service's own record: a claim shows at once.</param>
public sealed record VIPDealsDetails(VIPDealServer VIPDeal, PackagePayout? Icon)
{
    public string Name => VIPDeal.Pkg + "Name";
    public bool HideCost => VIPDeal.Cost == 0;
    public bool HasCost => !HideCost;
}
