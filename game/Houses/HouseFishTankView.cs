using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A kind of fish in the tank.</summary>
public sealed record GuildFishClientViewModel(GuildFishClient Fish, int Count, bool CatBountied, bool CatHidden)
{
    /// <summary>The player has just caught it.</summary>
    public bool IsNew { get; init; }
    public string NameKey => Fish.Fish!.NameKey;
    public string Picture => Fish.Fish!.ThumbnailAddress;
    public int Rarity => Fish.Fish!.Rarity;
    public string CatPicture => CatHidden ? "TNGuildcat_hidden" : Fish.Fish!.FavoriteCatThumbnailAddress;
}

public sealed partial class HouseFishTankViewModel(HouseService houses, IPopupFactory popups) : VisualViewModelBase
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(IsEmpty), nameof(Total))] private List<GuildFishClientViewModel>? fish;

    public bool IsEmpty => Fish is { Count: 0 };
    public int Total => Fish?.Sum(static x => x.Count) ?? 0;

    /// <summary>The rarest first.</summary>
    /// <param name="inTank">Null when the house hasn't told it yet: the tank may be full.</param>
    public void SetFishData(List<GuildFishClient>? inTank, List<GuildCatClient>? cats)
    {
        if (inTank is null)
            return;
        var counts = HouseService.Count(inTank, cats);
        var known = houses.Known([.. counts.Select(static x => new GuildFishClient { Name = x.Key })]);
        Fish = [.. known.OrderByDescending(static x => x.Fish!.Rarity).Select(x => Describe(x, counts[x.Name!]))];
    }

    public void ShowProfile(int index) => popups.ShowPopupOnTopAsync<HouseFishProfileView>(Fish![index].Fish, Fish[index].Count).Forget();

    /// <summary>Only a fish with exactly one favourite cat shows whose favourite it is.</summary>
    private GuildFishClientViewModel Describe(GuildFishClient fish, int count) => fish.Fish!.FavoriteCats is [var only]
        ? new(fish, count, houses.IsBountied(only), houses.IsHidden(only))
        : new(fish, count, CatBountied: false, CatHidden: true);
}

/// <remarks>User objects: the fish in the tank, the visiting cats.</remarks>
public sealed class HouseFishTankView : UICanvasComponentView<HouseFishTankViewModel>, IHouseRoom
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) =>
        ViewModel.SetFishData(GetUserObjectOrDefault<List<GuildFishClient>>(userObjects, 0), GetUserObjectOrDefault<List<GuildCatClient>>(userObjects, 1));

    [Wired]
    public void ShowProfile(int index) => ViewModel.ShowProfile(index);
}

public sealed partial class HouseFishProfileViewModel(HouseService houses) : VisualViewModelBase
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(NameKey), nameof(TextKey), nameof(Picture), nameof(Weight), nameof(Medals), nameof(Rarity))]
    private GuildFishClient? fish;
    [ObservableProperty] private int count;
    [ObservableProperty] private List<IndexHouseCat> likedCats = [];

    public string NameKey => Fish?.Fish?.NameKey ?? "";
    public string TextKey => Fish?.Name + "Description";
    public string Picture => Fish?.Fish?.ThumbnailAddress ?? "";
    public int Weight => Fish?.Fish?.Weight ?? 0;
    public int Medals => Fish?.Fish?.HouseMedals ?? 0;
    public int Rarity => Fish?.Fish?.Rarity ?? 0;

    public void UpdateToFish(GuildFishClient? shown, int number) => (Fish, Count, LikedCats) = (shown, number, houses.LikedBy(shown?.Fish));
}

/// <remarks>User objects: the fish, how many there are.</remarks>
public sealed class HouseFishProfileView : UICanvasComponentView<HouseFishProfileViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) =>
        ViewModel.UpdateToFish(GetUserObjectOrDefault<GuildFishClient>(userObjects, 0), GetUserObjectOrDefault<int>(userObjects, 1));
}
