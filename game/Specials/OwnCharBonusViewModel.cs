/*
 * Presents a featured character and finds the banner that brings it. Initialize looks the
 * character up in the catalogue and then listens for the list of banners, from which UpdateBanners
 * fills Details. OpenSummonAsync opens the invitation with those details and afterwards closes the
 * specials page it came from.
 */
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;

namespace Nightlore;

public sealed partial class OwnCharBonusViewModel(
    IPopupFactory popupFactory, OwnedThings owned, INLInventoryProvider inventory, IModelMultiContainerProvider catalogue,
    NetworkCacheTimestampService cachedLists)
    : VisualViewModelBase, IRecipient<OwnedChangedMessage>
{
    [ObservableProperty] private string shopName = "";

    /// <summary>The featured character.</summary>
    [ObservableProperty] private string bonusName = "";
    [ObservableProperty] private long stop;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(ImageAddress), nameof(SubtitleAddress))] private Model? model;

    /// <summary>The invitation that brings this character; null until the list has loaded.</summary>
    [ObservableProperty] private BannerDetails? details;

    public string ImageAddress => Model?.SpriteFullSizeAddress() ?? "";
    public string SubtitleAddress => (Model as Monster)?.TitleKey ?? "";
    public long HeldStones => owned.TotalStones;

    public void Initialize(string shop, string? bonus, long end)
    {
        (ShopName, Model, BonusName, Stop) = (shop, string.IsNullOrEmpty(bonus) ? null : catalogue.Find(bonus), bonus ?? "", end);
        // Must follow the assignment of Model, because UpdateBanners drops a list that arrives
        // while Model is null.
        cachedLists.AddListener<BannersRequest, BannersResponse>(NetworkCacheUtility.BannersRequest, UpdateBanners, doRequest: true);
        viewMessenger.Register(this);
    }

    public void Receive(OwnedChangedMessage message) => OnPropertyChanged(nameof(HeldStones));

    public override void OnExited()
    {
        base.OnExited();
        // Names the same key and method as Initialize, so that it removes exactly that listener.
        cachedLists.RemoveListener<BannersRequest, BannersResponse>(NetworkCacheUtility.BannersRequest, UpdateBanners);
    }

    /// <summary>Opens the invitation above the specials. After an error the player is at home already.</summary>
    public async Task OpenSummonAsync()
    {
        // Remembered before the wait, because the top specials page may then be gone or be another
        // one. The comparison makes sure that only the page the player came from is closed.
        var specials = popupFactory.FindTopPopup<SpecialView>();
        await SummonView.ShowAsync(Details, popupFactory);
        if (specials is not null && ReferenceEquals(popupFactory.FindTopPopup<SpecialView>(), specials))
            popupFactory.CloseThisPopup(specials);
    }

    private void UpdateBanners(BannersResponse response)
    {
        // A list without a matching banner leaves Details unchanged, so an earlier match is kept.
        if (Model is { } featured && response.Banners?.Find(x => x.FeaturedSSRMob == featured.Name) is { } banner)
            Details = new(banner, catalogue, inventory);
    }
}
