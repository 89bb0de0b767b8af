using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <remarks>User objects: the worn piece, the new one, and who swaps them.</remarks>
public abstract class EquipmentTransferView<T> : UICanvasComponentView<T> where T : EquipmentTransferViewModel
{
    [Authored] private SwitchToggle peculiarityLevel = null!;
    [Authored] private SwitchToggle gemsToggle = null!;
    [Authored] private SwitchToggle researchToggle = null!;
    private IPopupFactory popupFactory = null!;
    private Action<TransferEquipmentMessage>? onSwap;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Inject]
    public void Constructor(IPopupFactory popups) => popupFactory = popups;

    /// <summary>The new piece is on as soon as the player is back.</summary>
    [Wired]
    public void DoSwapRequest()
    {
        if (ViewModel.Details is null)
            return;
        var (swap, message) = (onSwap, ViewModel.CreateMessage(peculiarityLevel.IsOn, gemsToggle.IsOn, researchToggle.IsOn));
        onSwap = null;
        swap?.Invoke(message);
        popupFactory.CloseThisPopupAsync(this).Forget();
    }

    /// <summary>Everything that can be transferred is chosen at first; the player may switch it off.</summary>
    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.CurrentDetails = GetUserObjectOrDefault<EquipmentInstanceDetails>(userObjects, 0);
        ViewModel.Details = GetUserObjectOrDefault<EquipmentInstanceDetails>(userObjects, 1);
        onSwap = userObjects?.ElementAtOrDefault(2) as Action<TransferEquipmentMessage>;
        peculiarityLevel.SetToggleStart(ViewModel.CanTransferPeculiarity);
        gemsToggle.SetToggleStart(ViewModel.CanTransferGems);
        researchToggle.SetToggleStart(ViewModel.CanTransferResearch);
    }
}
