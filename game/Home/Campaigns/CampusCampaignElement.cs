using Brindle;
using Duskmere;

namespace Nightlore;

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
