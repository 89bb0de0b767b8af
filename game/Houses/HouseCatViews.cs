using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A gift that a cat has left for the player.</summary>
public sealed record CatGiftClientViewModel(CatGiftClient CatGiftClient, HouseCat? Cat, PackagePayout? Package)
{
    public string Picture => Cat?.ThumbnailAddress ?? "";
    public string NameKey => Cat?.NameKey ?? "";
    public string TextKey => CatGiftClient.LocKey ?? "";
}

public sealed partial class HouseCatGiftViewModel(
    HouseService houses, IPopupFactory popups, IModelContainerProvider<HouseCat> cats, PackageService packages) : VisualViewModelBase
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasGifts), nameof(HasNone))] private List<CatGiftClientViewModel>? gifts;

    public bool HasGifts => Gifts is { Count: > 0 };
    public bool HasNone => Gifts is { Count: 0 };

    public async Task FetchGiftDataAsync()
    {
        if (await houses.CommandAsync(new() { GiftsList = true }) is not { } reply)
            return;
        var waiting = reply.GuildGifts ?? [];
        var contents = waiting.Count == 0 ? null : await packages.GetPackagesDictAsync([.. waiting.Select(static x => x.Package!).Distinct()]);
        Gifts = [.. waiting.Select(x => new CatGiftClientViewModel(x, cats.Get(x.Cat!), contents?.GetValueOrDefault(x.Package!)))];
    }

    /// <returns>Whether the gifts are the player's now.</returns>
    public async Task<bool> ClaimGiftsAsync()
    {
        if (await houses.CommandAsync(new() { ClaimGifts = true }) is not { } reply)
            return false;
        viewMessenger.Send(new NotificationBubbleViewedMessage(NotificationFlags.CatGifts));
        if (await RewardsLootView.ShowAsync(popups, reply.PayoutGiven) is { } rewards)
            await rewards.WaitForExitAsync();
        return true;
    }
}

public sealed class HouseCatGiftView : UICanvasComponentView<HouseCatGiftViewModel>, IHouseRoom
{
    [Inject] private IPopupFactory popups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.FetchGiftDataAsync().Forget();

    [Wired]
    public async Task DoClaimGifts()
    {
        if (await ViewModel.ClaimGiftsAsync())
            await popups.CloseThisPopupAsync(this);
    }
}

/// <summary>The index of cats; kinds that never came are hidden.</summary>
public sealed partial class HouseCatIndexViewModel(
    IPopupFactory popups, IModelContainerProviderEnumerable<HouseCat> catalogue, HouseService houses) : VisualViewModelBase
{
    [ObservableProperty] private List<IndexHouseCat> cats = [];

    public int Seen => Cats.Count(static x => !x.Hidden);

    public void SetCatData()
    {
        Cats = [.. catalogue.AllModels().Select(houses.Describe)];
        OnPropertyChanged(nameof(Seen));
    }

    public void ShowCatDetails(int index) => popups.ShowPopupOnTopAsync<HouseCatProfileView>(Cats[index]).Forget();
}

public sealed class HouseCatIndexView : UICanvasComponentView<HouseCatIndexViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.SetCatData();

    [Wired]
    public void ShowCatDetails(int index) => ViewModel.ShowCatDetails(index);
}

/// <summary>The reward for a number of visits.</summary>
public sealed record CatMilestone(int Visits, PackagePayout Reward, bool IsClaimed)
{
    public bool IsOpen => !IsClaimed;
}

public sealed partial class HouseCatProfileViewModel(PackageService packages) : VisualViewModelBase
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(FavoriteNameKey), nameof(FavoritePicture), nameof(TypeKey), nameof(Hours))] private IndexHouseCat? cat;
    [ObservableProperty] private PackagePayout? bountyReward;
    [ObservableProperty] private List<CatMilestone> milestones = [];

    public string FavoriteNameKey => Cat is null ? "" : Cat.Hidden ? "HouseCatUnknownFish" : Cat.Cat.FavoriteFishNameKey;
    public string FavoritePicture => Cat is { Hidden: false } ? Cat.Cat.FavoriteFishThumbnailAddress : "";
    public string TypeKey => Cat?.Cat.TypeKey ?? "";
    public int Hours => Cat?.Cat.RetentionHours ?? 0;

    /// <returns>False when there is nothing to show.</returns>
    public async Task<bool> UpdateToCatAsync(IndexHouseCat? shown)
    {
        Cat = shown;
        if (shown is null)
            return false;
        var rewards = shown.Cat.MilestoneRewards ?? [];
        if (await packages.GetPackagesDictAsync([shown.Cat.BountyReward!, .. rewards.Values]) is not { } contents)
            return false;
        BountyReward = contents.GetValueOrDefault(shown.Cat.BountyReward!);
        Milestones = [.. rewards.OrderBy(static x => x.Key).Where(x => contents.ContainsKey(x.Value))
            .Select(x => new CatMilestone(x.Key, contents[x.Value], shown.Claims >= x.Key))];
        return true;
    }
}

/// <remarks>User object: the <see cref="IndexHouseCat"/>.</remarks>
public sealed class HouseCatProfileView : UICanvasComponentView<HouseCatProfileViewModel>
{
    [Inject] private IPopupFactory popups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => ShowAsync(GetUserObjectOrDefault<IndexHouseCat>(userObjects, 0)).Forget();

    private async Task ShowAsync(IndexHouseCat? cat)
    {
        if (!await ViewModel.UpdateToCatAsync(cat))
            await popups.CloseThisPopupAsync(this);
    }
}
