using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <remarks>User objects: the piece, and the function that takes it apart. It gets whether the levels go, too, and returns what has come back.</remarks>
public abstract class EquipmentUntrainView<T> : UICanvasComponentView<T> where T : EquipmentUntrainViewModel
{
    private IPopupFactory popupFactory = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Inject]
    public void Constructor(IPopupFactory popups) => popupFactory = popups;

    [Wired]
    public void DoResetLevel(bool reset) => ViewModel.ResetLevel = reset;

    [Wired]
    public void Untrain()
    {
        if (ViewModel.Untrain() is { } refund)
            ShowRefundAsync(refund).Forget();
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        if (GetUserObjectOrDefault<EquipmentInstanceDetails>(userObjects, 0) is { } piece)
            ViewModel.InitializeFromPlayerData(piece, userObjects!.ElementAtOrDefault(1) as Func<bool, PackagePayout?>);
    }

    private async Task ShowRefundAsync(PackagePayout refund)
    {
        if (await RewardsLootView.ShowAsync(popupFactory, refund) is { } rewards)
            await rewards.WaitForExitAsync();
        await popupFactory.CloseThisPopupAsync(this);
    }
}
