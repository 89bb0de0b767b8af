using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed class ChestDetailsSelectionView : UICanvasComponentView<ChestDetailsSelectionViewModel>
{
    [Authored] private string warningKey = "NotEnoughChestSelectionTickets";

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(IPopupFactory popupFactory) => popupFactory.ShowPopupOnTopAsync<ChestDetailsSelectionView>().Forget();

    [Wired]
    public void OnSelected(int index) => ViewModel.Choose(index, warningKey);

    [Wired]
    public void DoTrade() => ViewModel.DoTradeAsync().Forget();

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize();
}
