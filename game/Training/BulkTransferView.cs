/*
 * Asks, for up to four new pieces, whether the contents of the worn ones go over. Show either
 * swaps at once or opens the popup, handing the pieces and callbacks over as user objects.
 * OnViewInitialize unpacks them into the view model and presets the toggles, and DoTransfer sends
 * back the toggles as they stand when the button is pressed.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <remarks>User objects: the character, the new postcard, main accessory, perfume and brooch (each may be missing),
/// who swaps postcards, and who swaps accessories.</remarks>
public sealed class BulkTransferView : UICanvasComponentView<BulkTransferViewModel>
{
    [Authored] private SwitchToggle postcardToggle = null!;
    [Authored] private SwitchToggle mainAccessoryToggle = null!;
    [Authored] private SwitchToggle perfumeToggle = null!;
    [Authored] private SwitchToggle brocheToggle = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    /// <summary>When the player has silenced the question for today, everything is transferred.</summary>
    public static void Show(
        IPopupFactory popupFactory, PlayerSave save, MonsterInstanceDetails character, PostCardInstanceDetails? postcard, AccessoryInstanceDetails? main,
        AccessoryInstanceDetails? perfume, AccessoryInstanceDetails? broche, Action<TransferEquipmentMessage> swapPostcard,
        Action<TransferEquipmentMessage, int> swapAccessory)
    {
        // Both sides are seconds in local time. Without save data the right side is null, the
        // comparison is false, and the popup opens.
        if (GameSettings.LocalSeconds < save.Data?.GameSettings?.HideBulkTransfernUntilUTX)
            BulkTransferViewModel.SwapAll(character, postcard, main, perfume, broche, swapPostcard, swapAccessory, true, true, true, true);
        else
            popupFactory.ShowPopupOnTopAsync<BulkTransferView>(character, postcard, main, perfume, broche, swapPostcard, swapAccessory).Forget();
    }

    [Wired]
    public void OnShowHideSettingsChange(bool hide) => ViewModel.OnShowHideSettingsChange(hide);

    [Wired]
    public void DoTransfer() => ViewModel.DoTransfer(this, postcardToggle.IsOn, mainAccessoryToggle.IsOn, perfumeToggle.IsOn, brocheToggle.IsOn);

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        // The indexes follow the order of the arguments in Show, so the two must change together.
        // A missing piece arrives as null.
        ViewModel.Initialize(
            GetUserObjectOrDefault<MonsterInstanceDetails>(userObjects, 0), GetUserObjectOrDefault<PostCardInstanceDetails>(userObjects, 1),
            GetUserObjectOrDefault<AccessoryInstanceDetails>(userObjects, 2), GetUserObjectOrDefault<AccessoryInstanceDetails>(userObjects, 3),
            GetUserObjectOrDefault<AccessoryInstanceDetails>(userObjects, 4), userObjects?.ElementAtOrDefault(5) as Action<TransferEquipmentMessage>,
            userObjects?.ElementAtOrDefault(6) as Action<TransferEquipmentMessage, int>);
        // Only after Initialize, because these properties compare the pieces that it stores. A
        // toggle starts on just where something can go over.
        postcardToggle.SetToggleStart(ViewModel.CanTransferPostCard);
        mainAccessoryToggle.SetToggleStart(ViewModel.CanTransferMainAccessory);
        perfumeToggle.SetToggleStart(ViewModel.CanTransferSubAccessoryPerfume);
        brocheToggle.SetToggleStart(ViewModel.CanTransferSubAccessoryBroch);
    }
}
