/*
 * Lets the player choose what moves from the worn piece to its replacement and puts the choice
 * into a TransferEquipmentMessage. Show opens the popup with the worn piece, the new one and the
 * callback for the message, in that order. BulkTransferUtils decides what can move between the
 * two, and CreateMessage combines that with the player's choices. The accessory and postcard types
 * share all this logic and differ only in their types.
 */
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Asks what goes over from the worn piece to the new one.</summary>
public abstract partial class EquipmentTransferViewModel : VisualViewModelBase
{
    /// <summary>
    /// What can move depends on both pieces, so a change of either one announces all three answers.
    /// </summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanTransferPeculiarity), nameof(CanTransferGems), nameof(CanTransferResearch))]
    private EquipmentInstanceDetails? currentDetails;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanTransferPeculiarity), nameof(CanTransferGems), nameof(CanTransferResearch))]
    private EquipmentInstanceDetails? details;

    public bool CanTransferPeculiarity => BulkTransferUtils.CanTransferPeculiarity(CurrentDetails, Details);
    public bool CanTransferGems => BulkTransferUtils.CanTransferGems(CurrentDetails, Details);
    public bool CanTransferResearch => BulkTransferUtils.CanTransferResearch(CurrentDetails, Details);

    public TransferEquipmentMessage CreateMessage(bool peculiarity, bool gems, bool research)
    {
        // Details must be set by now, as the message is built for the new piece. Each flag needs
        // both the choice and the possibility: gems chosen while CanTransferGems is false gives
        // TransferGems false.
        var message = BulkTransferUtils.CreateMessage(Details!);
        (message.TransferPeculiarityRank, message.TransferGems, message.TransferHistoryNatureLevel) = (CanTransferPeculiarity && peculiarity,
            CanTransferGems && gems, CanTransferResearch && research);
        return message;
    }
}

public sealed class AccessoryTransferViewModel : EquipmentTransferViewModel;

public sealed class PostCardTransferViewModel : EquipmentTransferViewModel;

public sealed class AccessoryTransferView : EquipmentTransferView<AccessoryTransferViewModel>
{
    public static void Show(
        IPopupFactory popupFactory, AccessoryInstanceDetails current, AccessoryInstanceDetails next, Action<TransferEquipmentMessage> swap) =>
        popupFactory.ShowPopupOnTopAsync<AccessoryTransferView>(current, next, swap).Forget();
}

public sealed class PostCardTransferView : EquipmentTransferView<PostCardTransferViewModel>
{
    public static void Show(IPopupFactory popupFactory, PostCardInstanceDetails current, PostCardInstanceDetails next, Action<TransferEquipmentMessage> swap) =>
        popupFactory.ShowPopupOnTopAsync<PostCardTransferView>(current, next, swap).Forget();
}
