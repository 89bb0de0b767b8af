using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Tells what might help the next time: training, another team, a summon.</summary>
public sealed partial class BattleDefeatViewModel(
    IPopupFactory popupFactory, HomeChoice homeChoice, ChibiService chibiService, NetworkCacheTimestampService cache,
    IModelMultiContainerProvider catalogues, INLInventoryProvider inventory) : BattleResultViewModel(popupFactory, chibiService)
{
    private static readonly BannersRequest banners = new();

    /// <summary>True after arena and war fights, which give no advice.</summary>
    [ObservableProperty] private bool tipless;

    /// <summary>Fights by hand and those of the tower can be fought anew at once; others have been decided.</summary>
    [ObservableProperty] private bool canRetry;

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(ShowBannerAd), nameof(ButtonBannerAdAddress), nameof(ButtonTrainingImageAddress))]
    private BannerClient? bannerAdClient;

    public override string ChibiAnimation => "battleidle_lose";
    public bool ShowBannerAd => BannerAdClient is not null;
    public string ButtonBannerAdAddress => BannerAdClient is null ? "" : $"BattleDefeat{BannerAdClient.BannerImage}";
    public string ButtonTeamImageAddress => homeChoice.MenuCharacter is null ? "" : $"BTNSD{homeChoice.FavoriteTeamName}";
    public string ButtonTrainingImageAddress => homeChoice.MenuCharacter is null ? "" : $"BTNSD{homeChoice.FavoriteMobNameShort}House";

    protected override bool IsWon => false;
    protected override ChibiVoiceTiming VoiceTiming => ChibiVoiceTiming.BattleDefeat;

    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        cache.AddListener<BannersRequest, BannersResponse>(banners, UpdateBanners, true);
    }

    public override void OnExited()
    {
        cache.RemoveListener<BannersRequest, BannersResponse>(banners, UpdateBanners);
        base.OnExited();
    }

    public void UpdateBanners(BannersResponse response)
    {
        if (response.Banners?.Find(static x => x.ShowTip) is { } tip)
            BannerAdClient = tip;
    }

    public void RetryBattle(IVisualBase view) => Choose(view, BattleNavigationOption.Retry);

    /// <summary>Lies above this screen, which is still there afterwards.</summary>
    public void OpenSummon()
    {
        if (BannerAdClient is { } banner)
            PopupFactory.ShowPopupOnTopByAddressAsync("Summon", new BannerDetails(banner, catalogues, inventory)).Forget();
    }
}
