/*
 * Decides what a worn piece can hand to its successor, previews the result, and builds the
 * messages that carry out a swap. The CanTransfer methods also serve Fill, which applies them to
 * copies for the preview. The Swap methods change nothing themselves: they pass a message to the
 * caller's callback.
 */
using Brindle.Battle;

namespace Nightlore;

/// <summary>What can go over from a worn piece to the one that takes its place. A piece keeps what it has itself.</summary>
public static class BulkTransferUtils
{
    public static bool CanTransferPostCard(PostCardInstanceDetails? current, PostCardInstanceDetails? next) => current?.CanTransferFromThisTo(next) == true;

    public static bool CanTransferAccessory(AccessoryInstanceDetails? current, AccessoryInstanceDetails? next) => current?.CanTransferFromThisTo(next) == true;

    /// <summary>
    /// Gems go over only if the new piece can still take them and the worn one can't. The first
    /// test has to stay first: it gives false without a worn piece, and next is used only after it
    /// succeeds.
    /// </summary>
    public static bool CanTransferGems(EquipmentInstanceDetails? current, EquipmentInstanceDetails? next) =>
        current?.CanTransferFromThisTo(next) == true && !current.CanTransferGemsInto && next!.CanTransferGemsInto;

    public static bool CanTransferResearch(EquipmentInstanceDetails? current, EquipmentInstanceDetails? next) =>
        current?.CanTransferFromThisTo(next) == true && !current.CanTransferResearchInto && next!.CanTransferResearchInto;

    public static bool CanTransferPeculiarity(EquipmentInstanceDetails? current, EquipmentInstanceDetails? next) =>
        current?.CanTransferFromThisTo(next) == true && !current.CanTransferPeculiarityInto && next!.CanTransferPeculiarityInto;

    /// <summary>The next piece with all that would go over to it: only so can it be compared with the worn one.</summary>
    public static PostCardInstanceDetails Filled(PostCardInstanceDetails? current, PostCardInstanceDetails next) =>
        (PostCardInstanceDetails)Fill(current?.Copy(), next.Copy());

    /// <summary>
    /// Both pieces are copied first, so a preview leaves the real ones as they are.
    /// </summary>
    public static AccessoryInstanceDetails Filled(AccessoryInstanceDetails? current, AccessoryInstanceDetails next) =>
        (AccessoryInstanceDetails)Fill(current?.Copy(), next.Copy());

    private static EquipmentInstanceDetails Fill(EquipmentInstanceDetails? current, EquipmentInstanceDetails next)
    {
        // All three answers are taken before anything moves, since moving the training changes the
        // new piece and could change them.
        var (peculiarity, gems, research) = (CanTransferPeculiarity(current, next), CanTransferGems(current, next), CanTransferResearch(current, next));
        current?.InstanceEquippable.MoveTrainingTo(next.InstanceEquippable, peculiarity, research);
        // Gems aren't part of MoveTrainingTo. They get a list of their own, so later edits to one
        // piece's list don't reach the other.
        if (gems)
            next.GemsList = [.. current!.GemsList ?? []];
        return next;
    }

    /// <summary>
    /// Without a callback no message is even created.
    /// </summary>
    public static void SwapPostcard(PostCardInstanceDetails? current, PostCardInstanceDetails next, bool transfer, Action<TransferEquipmentMessage>? swap) =>
        swap?.Invoke(CreateMessage(current, next, transfer));

    public static void SwapAccessory(
        AccessoryInstanceDetails? current, AccessoryInstanceDetails next, bool transfer, int slot, Action<TransferEquipmentMessage, int>? swap) =>
        swap?.Invoke(CreateMessage(current, next, transfer), slot);

    /// <summary>
    /// Only the property that matches the piece's type is filled; the other stays null.
    /// </summary>
    public static TransferEquipmentMessage CreateMessage(EquipmentInstanceDetails next) =>
        new() { PostCardDetails = next as PostCardInstanceDetails, AccessoryInstanceDetails = next as AccessoryInstanceDetails };

    private static TransferEquipmentMessage CreateMessage(EquipmentInstanceDetails? current, EquipmentInstanceDetails next, bool transfer)
    {
        var message = CreateMessage(next);
        // If the player declines or the pieces don't go together, the new piece is still equipped,
        // but the transfer flags keep their defaults.
        if (!transfer || current?.CanTransferFromThisTo(next) != true)
            return message;
        (message.TransferGems, message.TransferPeculiarityRank, message.TransferHistoryNatureLevel) = (next.CanTransferGemsInto,
            next.CanTransferPeculiarityInto, next.CanTransferResearchInto);
        return message;
    }
}
