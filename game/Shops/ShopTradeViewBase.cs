using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <remarks>User objects: the trade, and the key of a warning.</remarks>
public abstract class ShopTradeViewBase<T> : UICanvasComponentView<T> where T : ShopTradeViewModel
{
    [Inject] private IPopupFactory popupFactory = null!;
    [Inject] private IModelMultiContainerProvider catalogue = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public void Look()
    {
        var goods = PackageItemDataContentProvider.ProcessPackagePayout(ViewModel.Trade?.Icon, catalogue).FirstOrDefault();
        if (goods is { CollectionName: InventoryCategory.Chests })
            InfoPopups.ShowChestViewOnly(goods, popupFactory);
        else
            InfoPopups.Show(goods, canSell: false, catalogue, popupFactory);
    }

    [Wired]
    public void More() => ViewModel.Increase();

    [Wired]
    public void MuchMore() => ViewModel.IncreaseMany();

    [Wired]
    public void Most() => ViewModel.IncreaseToMost();

    [Wired]
    public void Less() => ViewModel.Decrease();

    [Wired]
    public void MuchLess() => ViewModel.DecreaseMany();

    /// <summary>Makes the trade. The keyboard's focus moves back to the goods, so that one press too many doesn't buy again.</summary>
    [Wired]
    public void DoTrade()
    {
        Host.Part<EventSystem>().Focus.WalkInto(SceneObject);
        TradeAsync().Forget();
    }

    [Wired]
    public void ShowInfo() => ViewModel.ShowInfo();

    /// <summary>Closes after a free trade, so that one press too many doesn't pay for the next.</summary>
    private async Task TradeAsync()
    {
        var wasFree = IsFree;
        await ViewModel.DoTradeAsync();
        if (wasFree && !IsFree)
            await popupFactory.CloseThisPopupAsync(this);
    }

    private bool IsFree => ViewModel.Costs.TrueForAll(static x => x.Cost == 0);

    /// <summary>Puts the keyboard's focus on the goods; on "Trade" only if that is free.</summary>
    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.Initialize(GetUserObjectOrDefault<ShopTradeDetails>(userObjects, 0), GetUserStringOrDefault(userObjects, 1, "")!);
        foreach (var first in SceneObject.GetComponentsInChildren<FirstByTab>())
            first.Enabled = first.GetComponent<LaterByTab>() is not null == IsFree;
    }
}
