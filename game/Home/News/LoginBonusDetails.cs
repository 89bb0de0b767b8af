using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A week of presents for coming back.</summary>
public sealed class LoginBonusDetails
{
    public bool IsBeginnerTrack { get; set; }
    public List<LoginBonusItem> Bonus { get; set; } = [];
    public string NameKey => "LoginBonusTitle";

    /// <summary>Today, counted from 1.</summary>
    public int ClaimIndex { get; set; }
    public bool IsClaimed { get; set; }
    public int CurrentDay => ClaimIndex + 1;
}

/// <summary>What one day brings.</summary>
public sealed partial class LoginBonusItem(int day, bool isClaimed, string name, int quantity) : ObservableObject
{
    [ObservableProperty] private int day = day;
    [ObservableProperty] private bool isClaimed = isClaimed;
    [ObservableProperty] private string name = name;
    [ObservableProperty] private int quantity = quantity;
    [ObservableProperty] private List<Sprite?> rewardIcons = [];
    [ObservableProperty] private List<long> quantities = [];
    [ObservableProperty] private List<string> names = [];
    [ObservableProperty] private List<PackageItemData> packageItems = [];
}
