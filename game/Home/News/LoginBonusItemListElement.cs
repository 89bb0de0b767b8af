using System.Globalization;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A day: up to a few rewards, and whether it is over, today or to come.</summary>
public sealed class LoginBonusItemListElement : ListElementT<LoginBonusItem>
{
    [Authored] private ModelRarityAssets? RarityBackgrounds;
    [Authored] private Image[] Icons = [];
    [Authored] private Image[] Backgrounds = [];
    [Authored] private Label[] Quantities = [];

    /// <summary>Shown on days with two rewards.</summary>
    [Authored] private SceneObject? Pair;
    [Authored] private Image[] PairIcons = [];
    [Authored] private Label[] PairQuantities = [];

    /// <summary>Shadow over the moon. It moves aside until the moon is full on the last day.</summary>
    [Authored] private RectTransform? MoonShadow;
    private bool isToday;
    private bool isTonight;
    private bool isTomorrow;
    private bool isClaimed;

    public IPopupFactory? PopupFactory { get; set; }
    public LoginBonusTrack? Track { get; set; }

    /// <summary>Today's present can be claimed.</summary>
    public bool IsToday { get => isToday; private set => SetProperty(ref isToday, value); }

    /// <summary>Today's cell, claimed or not.</summary>
    public bool IsTonight { get => isTonight; private set => SetProperty(ref isTonight, value); }

    /// <summary>Marked once today's present is claimed.</summary>
    public bool IsTomorrow { get => isTomorrow; private set => SetProperty(ref isTomorrow, value); }
    public bool IsClaimed { get => isClaimed; private set => SetProperty(ref isClaimed, value); }

    /// <summary>Any other day, which shows its number.</summary>
    public bool IsCounted => !IsTonight && !IsTomorrow;

    public override void OnUpdated()
    {
        base.OnUpdated();
        if (Item is not { } day)
            return;
        var isPair = Pair != null && day.RewardIcons.Count > 1;
        if (Pair != null)
            Pair.SetActive(isPair);
        Show(isPair ? PairIcons : Icons, isPair ? PairQuantities : Quantities, day);
        if (isPair)
            Show(Icons, Quantities, null);
        for (var i = 0; i < Math.Min(Backgrounds.Length, day.PackageItems.Count); i++)
            Backgrounds[i].Show(RarityBackgrounds?.GroundOf(day.PackageItems[i]), hidesWithout: true);
        if (MoonShadow is { } shadow && Track?.Details is { Bonus.Count: > 1 } track)
            shadow.AnchoredPosition = new(-shadow.Width * Index / (track.Bonus.Count - 1), 0);
        IsClaimed = day.IsClaimed;
        var tonight = Track?.Details?.ClaimIndex - 1;
        IsTonight = Index == tonight;
        IsToday = IsTonight && !IsClaimed;
        IsTomorrow = tonight >= 0 && Index == tonight + 1 && Track!.Details!.Bonus[Index - 1].IsClaimed;
        OnPropertyChanged(nameof(IsCounted));
    }

    private static void Show(Image[] icons, Label[] quantities, LoginBonusItem? day)
    {
        for (var i = 0; i < icons.Length; i++)
        {
            icons[i].SceneObject.SetActive(i < day?.RewardIcons.Count);
            icons[i].Sprite = day?.RewardIcons.ElementAtOrDefault(i);
        }
        for (var i = 0; i < quantities.Length; i++)
            quantities[i].Text = day?.Quantities.ElementAtOrDefault(i) is > 1 and var count ? "×" + count.ToString("N0", CultureInfo.InvariantCulture) : "";
    }

    /// <summary>Opens the information about an item. Characters and postcards have none.</summary>
    [Wired]
    public void ShowInfo(int slot)
    {
        if (PopupFactory is not null && Item?.PackageItems.ElementAtOrDefault(slot) is { } reward and not ModelPackageItemData)
            InfoPopups.ShowItem(reward, PopupFactory);
    }
}
