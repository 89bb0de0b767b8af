using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class BattleVictoryViewModel(IPopupFactory popupFactory, ChibiService chibiService) : BattleResultViewModel(popupFactory, chibiService)
{
    [ObservableProperty] private PackagePayout? rewardPackage;
    [ObservableProperty] private bool noReward;

    public override string ChibiAnimation => "battleidle_win";

    protected override bool IsWon => true;
    protected override ChibiVoiceTiming VoiceTiming => ChibiVoiceTiming.BattleVictory;
}

/// <remarks>User objects: who is shown, the reward, whether it was a fight of a ladder (which pays elsewhere),
/// the score between worlds, and who was met in person.</remarks>
public sealed class BattleVictoryView : BattleResultView<BattleVictoryViewModel>
{
    private const int MostLines = 2;

    [Authored] private PackageItemDataContentProvider rewards = null!;
    [Authored] private GridView gridView = null!;
    [Authored] private LayoutElement window = null!;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.RewardPackage = GetUserObjectOrDefault<PackagePayout>(userObjects, 1);
        ViewModel.NoReward = GetUserObjectOrDefault<bool>(userObjects, 2) || ViewModel.RewardPackage is null;
        RewardsLootView.Fit(gridView, rewards.Count, window, MostLines, keepsColumns: true);
        Show(
            GetUserObjectOrDefault<Monster>(userObjects, 0), GetUserObjectOrDefault<string>(userObjects, 4),
            GetUserObjectOrDefault<ClusterArenaProgressViewModel>(userObjects, 3));
    }
}
