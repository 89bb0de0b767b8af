using System.Globalization;
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One bonus of the loyalty levels.</summary>
/// <param name="PerkNameKey">The key of its name.</param>
/// <param name="CurrentPerks">The bonus at the player's level.</param>
/// <param name="NextPerks">The bonus at the next level.</param>
public sealed record VIPPerksData(string PerkNameKey, string CurrentPerks, string NextPerks)
{
    public bool BringsMore => NextPerks != CurrentPerks;
}

/// <summary>The player's loyalty level, its bonuses, and the deals of each level.</summary>
public sealed partial class VIPViewModel(
    VIPService vipService, PlayerProfile player, HomeTachieService company, PackageService packages, INLInventoryProvider inventory)
    : VisualViewModelBase, IRecipient<OwnedChangedMessage>, IRecipient<LoginRefreshedMessage>
{
    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(NextVIPLevel), nameof(PreviousVIPLevel), nameof(NextDealNotificationDot),
        nameof(PreviousDealNotificationDot), nameof(HasNextUserVIP))]
    [NotifyCanExecuteChangedFor(nameof(PreviousVIPCommand), nameof(NextVIPCommand))]
    private int currentVIPLevel;

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(NextUserVIP), nameof(HasNextUserVIP), nameof(NextDealNotificationDot), nameof(PreviousDealNotificationDot), nameof(Maxed))]
    private int userVIPLevel;

    [ObservableProperty] private List<VIPPerksData> vIPPerks = [];
    [ObservableProperty] private Task<List<VIPDealsDetails>>? vIPDealsAsync;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(NextDealNotificationDot), nameof(PreviousDealNotificationDot))]
    private List<VIPDealsDetails>? vIPDeals;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(ChestKey)), NotifyCanExecuteChangedFor(nameof(ClaimChestCommand))] private bool isVIPChestClaimable;

    [ObservableProperty] private float animatedVIPProgress;

    /// <summary>The contents of the day's chest.</summary>
    [ObservableProperty] private PackagePayout? chest;

    private int initialLevel;

    /// <summary>The points at which each level begins.</summary>
    public List<float> VIPPointsPages { get; } = [.. Enumerable.Range(0, Tables.MAX_VIP_LEVEL + 1).Select(static x => (float)CommonUtils.VIPPoints(x))];

    public int NextVIPLevel => Math.Min(CurrentVIPLevel + 1, Tables.MAX_VIP_LEVEL);
    public int PreviousVIPLevel => Math.Max(CurrentVIPLevel - 1, 0);
    public int NextUserVIP => UserVIPLevel + 1;
    public bool HasNextUserVIP => UserVIPLevel < Tables.MAX_VIP_LEVEL && CurrentVIPLevel < Tables.MAX_VIP_LEVEL;
    public bool Maxed => UserVIPLevel >= Tables.MAX_VIP_LEVEL;
    public string ChestKey => vipService.VIPData is { VipChestClaimable: false } ? "VIPChestEmpty" : "VIPChestOpen";

    public int VIPPoints => player.VipPoints;
    public int VIPPointsToNextLevel => player.VipPointsToNextLevel;
    public int VIPPointsMissing => Math.Max(VIPPointsToNextLevel - VIPPoints, 0);
    public float VIPFill => player.VipFill;
    public bool PreviousDealNotificationDot => vipService.PreviousDealNotificationDot(CurrentVIPLevel);
    public bool NextDealNotificationDot => vipService.NextDealNotificationDot(CurrentVIPLevel);

    /// <summary>The character from the home screen, who stands on the stairs.</summary>
    public string? Company => company.GetActiveTachieFromCardOrCharacterOrPreview?.CharacterName;
    public long StonesHeld => inventory.GetAmount(InventoryKeys.TotalStones);

    /// <param name="level">The level whose deals are shown first; below 0 the player's own.</param>
    public void Initialize(long level)
    {
        UserVIPLevel = player.VipLevel;
        initialLevel = (int)(level < 0 ? UserVIPLevel : Math.Min(level, Tables.MAX_VIP_LEVEL));
        AnimatedVIPProgress = player.VipShare;
        BuildPerks();
        viewMessenger.RegisterAll(this);
    }

    public async Task FetchAsync()
    {
        await vipService.InitializeVIPDataAsync();
        IsVIPChestClaimable = vipService.CanClaimChest();
        OnPropertyChanged(nameof(ChestKey));
        Show(initialLevel);
        ShowChestAsync().Forget();
    }

    public void Receive(OwnedChangedMessage message)
    {
        var isHigher = UserVIPLevel != player.VipLevel;
        UserVIPLevel = player.VipLevel;
        BuildPerks();
        OnPropertyChanged(nameof(VIPPoints));
        OnPropertyChanged(nameof(VIPPointsToNextLevel));
        OnPropertyChanged(nameof(VIPPointsMissing));
        OnPropertyChanged(nameof(VIPFill));
        OnPropertyChanged(nameof(StonesHeld));
        AnimatedVIPProgress = player.VipShare;
        RedrawDeals();
        IsVIPChestClaimable = vipService.CanClaimChest();
        ClaimChestCommand.NotifyCanExecuteChanged();
        if (isHigher)
            ShowChestAsync().Forget();
    }

    /// <summary>Loads the chest of a new day.</summary>
    public void Receive(LoginRefreshedMessage message)
    {
        initialLevel = CurrentVIPLevel;
        FetchAsync().Forget();
    }

    public static string VIPPerkPotentialToString((PotentialTrainingClass Lowest, PotentialTrainingClass Highest) classes) =>
        $"{classes.Lowest}~{classes.Highest}";

    [RelayCommand(CanExecute = nameof(HasPrevious))]
    private void PreviousVIP() => Show(PreviousVIPLevel);

    [RelayCommand(CanExecute = nameof(HasNext))]
    private void NextVIP() => Show(NextVIPLevel);

    [RelayCommand(CanExecute = nameof(CanClaim))]
    private async Task Claim(int deal)
    {
        await vipService.ClaimOrGetAsync(CurrentVIPLevel, deal);
        RedrawDeals();
    }

    [RelayCommand(CanExecute = nameof(CanClaimChest))]
    private async Task ClaimChest()
    {
        if (await vipService.ClaimChestAsync())
            IsVIPChestClaimable = false;
    }

    private bool HasPrevious() => CurrentVIPLevel > 0;

    private bool HasNext() => CurrentVIPLevel < Tables.MAX_VIP_LEVEL;

    private bool CanClaim(int deal) => vipService.CanClaimOrGet(CurrentVIPLevel, deal);

    private bool CanClaimChest() => vipService.CanClaimChest();

    private void Show(int level)
    {
        CurrentVIPLevel = Math.Clamp(level, 0, Tables.MAX_VIP_LEVEL);
        VIPDealsAsync = LoadAsync(CurrentVIPLevel);
    }

    /// <summary>Loads a level's deals. The player may have turned the page meanwhile.</summary>
    private async Task<List<VIPDealsDetails>> LoadAsync(int level)
    {
        var deals = await vipService.BuildVIPDealsTableAsync(level);
        if (CurrentVIPLevel == level)
            VIPDeals = deals;
        return deals;
    }

    private async Task ShowChestAsync() => Chest = await packages.GetPackageAsync(VIPData.ChestOf(UserVIPLevel), ResponseHandling.None);

    private void RedrawDeals()
    {
        if (VIPDeals is not null)
            VIPDeals = [.. VIPDeals];
    }

    private void BuildPerks()
    {
        var next = Math.Min(UserVIPLevel + 1, Tables.MAX_VIP_LEVEL);
        VIPPerks =
        [
            Row("VIPPerkGoldTable", x => Number(Tables.VIPPerks_GoldPurchasable(x))),
            Row("VIPPerkCampFastForwardTable", x => Number(Tables.VIPPerks_CampPurchasable2HourFastForwards(x))),
            Row("VIPPerkInvestigationTable", x => Number(Tables.VIPPerks_InvestigationPurchasable(x))),
            Row("VIPPerkPlayerExpBoostTable", static x => Percent(Tables.VIPPerks_PlayerExpAndGoldBoost(x))),
            Row("VIPPerkCampusBoostTable", static x => Percent(Tables.VIPPerks_PlayerExpAndGoldBoost(x))),
        ];

        VIPPerksData Row(string key, Func<int, string> valueAt) => new(key, valueAt(UserVIPLevel), valueAt(next));
        static string Number(int value) => value.ToString(CultureInfo.InvariantCulture);
        static string Percent(float part) => $"{Number((int)MathF.Round(part * 100))}%";
    }
}
