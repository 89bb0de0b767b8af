using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Tells what might help the next time: training, another team, a summon.</summary>
public sealed partial class BattleDefeatViewModel(
    IPopupFactory popupFactory, HomeChoice homeChoice, ChibiService chibiService, NetworkCacheTimestampService cache,
    IModelMultiContainerProvider catalogues, INLInventoryProvider inventory, BattleAdvisor advisor, ILocalization localization) : BattleResultViewModel(popupFactory, chibiService)
{
    private static readonly BannersRequest banners = new();

    /// <summary>Nobody needs advice after a fight of a ladder.</summary>
    [ObservableProperty] private bool tipless;

    /// <summary>What might help the next time.</summary>
    [ObservableProperty] private string? tip = localization.GetLocalizedString("UI/BattleTips");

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

    /// <summary>Tries out what would have helped, and says so as soon as it is known.</summary>
    public async Task<BattleRemedy?> AdviseAsync(ServerBattleConfig lost)
    {
        Team = [.. lost.P1Mobs!.Select(static x => x.ModelType)];
        if (await advisor.FindAsync(lost, () => WaitForNavigationInputAsync().IsCompleted) is not { } advice)
            return null;
        var then = localization.GetLocalizedString(advice.TextKey, null, advice.Args);
        Tip = advice.Unready.Count > 0 ? localization.GetLocalizedString("UI/BattleTipFirst", null, advice.Unready.Count, then) : then;
        Pupil = advice.Unready.FirstOrDefault();
        return advice.Remedy;
    }

    /// <summary>What mostly helps, until more is known.</summary>
    public BattleRemedy Guess()
    {
        if (NeedsCompany)
            return BattleRemedy.Team;
        if (NeedsTraining)
            return BattleRemedy.Training;
        Tip = localization.GetLocalizedString("UI/BattleTipsAgain");
        return BattleRemedy.Luck;
    }

    /// <summary>Friends have stayed at home, though there was room for them.</summary>
    private bool NeedsCompany => !Tipless && CanOpenTeamManagement && Summary is { Ending.Own: > 0 and < Constants.PLATOON_SIZE and var own }
        && inventory.GetMonsters().Select(static x => x.Monster?.CharacterName).Distinct().Count() > own;

    /// <summary>Whoever has hit nobody hard enough, or lost here before, needs more than another try.</summary>
    private bool NeedsTraining => !Tipless && CanOpenTraining && (Summary is { Ending: { Foes: > 0, FoesFallen: 0 } } or { Step.Losses: > 0 } || !CanRetry);

    public void RetryBattle(IVisualBase view) => Choose(view, BattleNavigationOption.Retry);

    /// <summary>Lies above this screen, which is still there afterwards.</summary>
    public void OpenSummon()
    {
        if (BannerAdClient is { } banner)
            PopupFactory.ShowPopupOnTopByAddressAsync("Summon", new BannerDetails(banner, catalogues, inventory)).Forget();
    }
}

/// <remarks>User objects: who is shown, whether it was a fight of a ladder, the score between worlds, what the battle came to, and the fight itself.</remarks>
public sealed class BattleDefeatView : BattleResultView<BattleDefeatViewModel>
{
    [Authored] private Button retry = null!;
    [Authored] private Button training = null!;
    [Authored] private Button team = null!;
    [Authored] private Button onward = null!;

    [Wired]
    public void DoRetry() => ViewModel.RetryBattle(this);

    [Wired]
    public void DoSummon() => ViewModel.OpenSummon();

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.Tipless = GetUserObjectOrDefault<bool>(userObjects, 1);
        Show(
            GetUserObjectOrDefault<Monster>(userObjects, 0), GetUserObjectOrDefault<BattleSummary>(userObjects, 3),
            GetUserObjectOrDefault<ClusterArenaProgressViewModel>(userObjects, 2));
        Recommend(ViewModel.Guess());
        if (!ViewModel.Tipless && GetUserObjectOrDefault<ServerBattleConfig>(userObjects, 4) is { } lost)
            AdviseAsync(lost).Forget();
    }

    private async Task AdviseAsync(ServerBattleConfig lost)
    {
        if (await ViewModel.AdviseAsync(lost) is { } remedy && !IsDestroyed)
            Recommend(remedy);
    }

    /// <summary>What helps invites.</summary>
    private void Recommend(BattleRemedy remedy)
    {
        var helpful = remedy switch
        {
            BattleRemedy.Team when ViewModel.CanOpenTeamManagement => team,
            BattleRemedy.Training when ViewModel.CanOpenTraining => training,
            _ => ViewModel.CanRetry ? retry : onward,
        };
        foreach (var button in new[] { team, training, retry, onward })
            button.Wear(button == helpful ? "main-button" : "button");
    }
}
