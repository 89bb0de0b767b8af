using System.Collections.ObjectModel;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <remarks>User object: the accessories to choose from; by default all that no character wears.</remarks>
public sealed class BulkSellView : UICanvasComponentView<BulkSellViewModel>
{
    [Authored] private Toggle toggleA = null!;
    [Authored] private Toggle toggleB = null!;
    [Authored] private Toggle toggleCtoF = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public void SetSSR(bool isOn) => Change(x => x.SellSSR = isOn);

    [Wired]
    public void SetSR(bool isOn) => Change(x => x.SellSR = isOn);

    [Wired]
    public void SetR(bool isOn) => Change(x => x.SellR = isOn);

    [Wired]
    public void SetA(bool isOn) => Change(x => x.SellA = isOn);

    [Wired]
    public void SetB(bool isOn) => Change(x => x.SellB = isOn);

    [Wired]
    public void SetCtoF(bool isOn) => Change(x => x.SellC_F = isOn);

    [Wired]
    public void SetOnlyWearable(bool isOn) => Change(x => x.DoNotSellAbovePlayerLevel = isOn);

    [Wired]
    public void DoSell() => ViewModel.SellAsync().Forget();

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.Initialize(GetUserObjectOrDefault<ObservableCollection<AccessoryInstanceDetails>>(userObjects, 0));
        toggleA.SetIsOnWithoutNotify(ViewModel.SellA);
        toggleB.SetIsOnWithoutNotify(ViewModel.SellB);
        toggleCtoF.SetIsOnWithoutNotify(ViewModel.SellC_F);
    }

    private void Change(Action<BulkSellViewModel> change)
    {
        change(ViewModel);
        ViewModel.Choose();
    }
}
