using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Asks what goes over from the worn piece to the new one.</summary>
public abstract partial class EquipmentTransferViewModel : VisualViewModelBase
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanTransferPeculiarity), nameof(CanTransferGems), nameof(CanTransferResearch))] private EquipmentInstanceDetails? currentDetails;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanTransferPeculiarity), nameof(CanTransferGems), nameof(CanTransferResearch))] private EquipmentInstanceDetails? details;

    public bool CanTransferPeculiarity => BulkTransferUtils.CanTransferPeculiarity(CurrentDetails, Details);
    public bool CanTransferGems => BulkTransferUtils.CanTransferGems(CurrentDetails, Details);
    public bool CanTransferResearch => BulkTransferUtils.CanTransferResearch(CurrentDetails, Details);

    public TransferEquipmentMessage CreateMessage(bool peculiarity, bool gems, bool research)
    {
        var message = BulkTransferUtils.CreateMessage(Details!);
        (message.TransferPeculiarityRank, message.TransferGems, message.TransferHistoryNatureLevel) = (CanTransferPeculiarity && peculiarity, CanTransferGems && gems, CanTransferResearch && research);
        return message;
    }
}

public sealed class AccessoryTransferViewModel : EquipmentTransferViewModel;

public sealed class PostCardTransferViewModel : EquipmentTransferViewModel;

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

public sealed class AccessoryTransferView : EquipmentTransferView<AccessoryTransferViewModel>
{
    public static void Show(IPopupFactory popupFactory, AccessoryInstanceDetails current, AccessoryInstanceDetails next, Action<TransferEquipmentMessage> swap) =>
        popupFactory.ShowPopupOnTopAsync<AccessoryTransferView>(current, next, swap).Forget();
}

public sealed class PostCardTransferView : EquipmentTransferView<PostCardTransferViewModel>
{
    public static void Show(IPopupFactory popupFactory, PostCardInstanceDetails current, PostCardInstanceDetails next, Action<TransferEquipmentMessage> swap) =>
        popupFactory.ShowPopupOnTopAsync<PostCardTransferView>(current, next, swap).Forget();
}
