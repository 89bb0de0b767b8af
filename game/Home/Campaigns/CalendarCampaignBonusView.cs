using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Tells whether a deal of the loyalty tiers was claimed. The feature of those deals implements it.</summary>
public interface ILoyaltyDeals
{
    bool IsClaimed(string package);
}

/// <summary>The bonuses of the week. The day is that of the player's shard, not of the machine.</summary>
public sealed partial class CalendarCampaignBonusViewModel(JsonInvalidationService content, ShardService shards, PlayerProfile player, IEnumerable<ILoyaltyDeals> deals)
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

public sealed class CalendarCampaignBonusView : UICanvasComponentView<CalendarCampaignBonusViewModel>
{
    [Authored] private string m_VIP3DealName = "VIPDealReward3-1";

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        base.OnViewInitialize(userObjects);
        ViewModel.InitializeAsync(m_VIP3DealName).Forget();
    }
}

[DefaultListElement(typeof(CampusCampaignElement))]
public sealed class CampusCampaignsContentProvider : ListModelContentProvider<CampusCampaign>
{
    [Inject] private ShardService shards = null!;
    [Inject] private PlayerProfile player = null!;

    public DayOfWeek Today => shards.DayOnShard(player.Shard);

    public bool IsCampaignActive(CampusCampaign campaign) => campaign.IsActive(Today);
}

/// <summary>A campaign and its seven days: on today, planned, or neither.</summary>
public sealed class CampusCampaignElement : ListElementT<CampusCampaign>
{
    public string NameKey => $"UI/Campaign{Item?.Name}";
    public string AboutKey => $"UI/Campaign{Item?.Name}About";
    public bool? IsCampaignActive => Item is null ? null : Provider?.IsCampaignActive(Item);

    public bool ShowMondayActive => IsOn(DayOfWeek.Monday);
    public bool ShowTuesdayActive => IsOn(DayOfWeek.Tuesday);
    public bool ShowWednesdayActive => IsOn(DayOfWeek.Wednesday);
    public bool ShowThursdayActive => IsOn(DayOfWeek.Thursday);
    public bool ShowFridayActive => IsOn(DayOfWeek.Friday);
    public bool ShowSaturdayActive => IsOn(DayOfWeek.Saturday);
    public bool ShowSundayActive => IsOn(DayOfWeek.Sunday);

    public bool ShowMonday => IsPlanned(DayOfWeek.Monday);
    public bool ShowTuesday => IsPlanned(DayOfWeek.Tuesday);
    public bool ShowWednesday => IsPlanned(DayOfWeek.Wednesday);
    public bool ShowThursday => IsPlanned(DayOfWeek.Thursday);
    public bool ShowFriday => IsPlanned(DayOfWeek.Friday);
    public bool ShowSaturday => IsPlanned(DayOfWeek.Saturday);
    public bool ShowSunday => IsPlanned(DayOfWeek.Sunday);

    private CampusCampaignsContentProvider? Provider => ContentProvider as CampusCampaignsContentProvider;

    /// <summary>Announces all properties, since each follows from the campaign.</summary>
    public override void OnUpdated() => OnPropertyChanged(string.Empty);

    private bool IsOn(DayOfWeek day) => IsCampaignActive == true && Provider!.Today == day;

    private bool IsPlanned(DayOfWeek day) => !IsOn(day) && Item?.IsActive(day) == true;
}
