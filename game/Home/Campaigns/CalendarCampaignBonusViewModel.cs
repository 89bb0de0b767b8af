using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>The bonuses of the week. The day is that of the player's shard, not of the machine.</summary>
public sealed partial class CalendarCampaignBonusViewModel(
    JsonInvalidationService content, ShardService shards, PlayerProfile player, IEnumerable<ILoyaltyDeals> deals)
    : VisualViewModelBase
{
    private const string CampusFile = "Campus.json";
    private const int LevelOfDeal = 3;

    [ObservableProperty] private List<CampusCampaign> campaigns = [];
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasVIPLevel3Deal), nameof(IsDealReady))] private string vIP3DealName = "";

    public DayOfWeek Today => shards.DayOnShard(player.Shard);
    public bool IsMonday => Today == DayOfWeek.Monday;
    public bool IsTuesday => Today == DayOfWeek.Tuesday;
    public bool IsWednesday => Today == DayOfWeek.Wednesday;
    public bool IsThursday => Today == DayOfWeek.Thursday;
    public bool IsFriday => Today == DayOfWeek.Friday;
    public bool IsSaturday => Today == DayOfWeek.Saturday;
    public bool IsSunday => Today == DayOfWeek.Sunday;

    public bool HasReachedLevel3 => player.VipLevel >= LevelOfDeal;
    public bool IsDealReady => HasReachedLevel3 && !HasVIPLevel3Deal;
    public bool HasVIPLevel3Deal => VIP3DealName != "" && deals.Any(x => x.IsClaimed(VIP3DealName));
    public bool HasVIPCampaignBonus => player.VipLevel >= Tables.MAX_VIP_LEVEL;

    public async Task InitializeAsync(string dealName)
    {
        VIP3DealName = dealName;
        Campaigns = (await content.GetValidatedJson<CampusCampaigns>(CampusFile))?.Campaigns ?? [];
    }

    public override void OnReturned()
    {
        base.OnReturned();
        OnPropertyChanged(nameof(HasReachedLevel3));
        OnPropertyChanged(nameof(IsDealReady));
        OnPropertyChanged(nameof(HasVIPLevel3Deal));
        OnPropertyChanged(nameof(HasVIPCampaignBonus));
    }

    /// <summary>The part of the campus' file that is needed here.</summary>
    private sealed class CampusCampaigns
    {
        public List<CampusCampaign>? Campaigns { get; set; }
    }
}
