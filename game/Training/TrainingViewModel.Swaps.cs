using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A new piece takes the place of the worn one, and what the player has put into that goes over.</summary>
public sealed partial class TrainingViewModel
{
    public void OnSwapPostCard(TransferEquipmentMessage message)
    {
        if (message.PostCardDetails is not { } next || !CanWear(next, "LevelTooLowToEquipPostCard"))
            return;
        Exchange(
            next.WornBy, details?.Instance.PostCard, next.Instance, static (x, character, _) => x.Unequip(character, character.PostCard, false), static (x, character, piece) => x.Equip(character, piece, false),
            () => Swap("OnSwapPostCard", message, static x => x.PostCard, next.Instance, (x, character) => x.Equip(character, next.Instance, false), new() { PostCard = true }, () => (PostCardDetails, next.SetCount, next.SetName)));
    }

    /// <param name="slot">-1 for the main accessory.</param>
    public void OnSwapAccessory(TransferEquipmentMessage message, int slot)
    {
        switch (message.AccessoryInstanceDetails, slot)
        {
            case (MainAccessoryInstanceDetails next, -1) when CanWear(next, "LevelTooLowToEquipAccessory"):
                Exchange(
                    next.WornBy, details?.Instance.MainAccessory, next.Instance, static (x, character, _) => x.Unequip(character, character.MainAccessory, false), static (x, character, piece) => x.Equip(character, piece, false),
                    () => Swap("OnSwapMainAccessory", message, static x => x.MainAccessory, next.Instance, (x, character) => x.Equip(character, next.Instance, false), new() { Accessory = true }, () => (null, next.SetCount(modelsProvider), next.SetName)));
                break;
            case (SubAccessoryInstanceDetails next, 0 or 1) when CanWear(next, "LevelTooLowToEquipSubAccessory"):
                Exchange(
                    next.WornBy, details?.Instance.SubAccessories?.ElementAtOrDefault(slot), next.Instance, (x, character, piece) => x.Unequip(character, piece, slot, false),
                    (x, character, piece) => x.Equip(character, new SubAccessoryInstanceDetails(Rank, character, piece, modelsProvider), slot, false),
                    () => Swap("OnSwapSubAccessory", message, x => x.SubAccessories?.ElementAtOrDefault(slot), next.Instance, (x, character) => x.Equip(character, next, slot, false), new(), () => (null, next.SetCount(modelsProvider), next.SetName)));
                break;
        }
    }

    public void OnSwapSpirit(SpiritInstanceDetails? worn, SpiritInstanceDetails? next, int slot)
    {
        if (next is null)
        {
            OnUnequipSpirit(worn?.Instance, slot);
            return;
        }
        if (!next.CanSwap(slot))
        {
            popupFactory.ShowWarningPopupOnTopForKeyAsync("UI/SpiritTwice").Forget();
            return;
        }
        Exchange(
            next.WornBy, worn?.Instance, next.Instance, static (x, character, spirit) => x.Unequip(character, spirit, SlotOf(character, spirit), false),
            static (x, character, spirit) => Array.FindIndex(character.Spirit ?? [], static x => x is null) is >= 0 and var free && x.Equip(character, spirit, free, false),
            () => Change("OnSwapSpirit" + slot, (x, character) => x.Equip(character, next.Instance, slot, false)));
    }

    private static int SlotOf(MonsterInstance character, SpiritInstance spirit) => Array.FindIndex(character.Spirit ?? [], x => x?.ID == spirit.ID);

    /// <summary>
    /// Whoever wears the new piece gives it up first, and gets the old one for it: what suits both of them is of the same kind.
    /// Without a swap the piece goes back.
    /// </summary>
    private void Exchange<T>(
        Monster? wearer, T? worn, T next, Func<INLInventoryTransactionEquip, MonsterInstance, T, bool> takeOff, Func<INLInventoryTransactionEquip, MonsterInstance, T, bool> putOn, Func<bool> swap) where T : class
    {
        if (wearer is null)
        {
            swap();
            return;
        }
        if (IsViewOnly || !ChangeOther(wearer.Name, next, takeOff))
            return;
        if (!swap())
            ChangeOther(wearer.Name, next, putOn);
        else if (worn is not null)
            ChangeOther(wearer.Name, worn, putOn);
    }

    private bool ChangeOther<T>(string name, T piece, Func<INLInventoryTransactionEquip, MonsterInstance, T, bool> change) where T : class
    {
        if (!inventory.TryGetMonster(name, out var other))
            return false;
        other.CacheAllSingletonsIfNeeded(modelsProvider);
        var transaction = inventory.BeginTransaction($"exchange {name}");
        var isDone = false;
        try
        {
            isDone = change((INLInventoryTransactionEquip)transaction, other, AsOwned(piece));
        }
        finally
        {
            if (!isDone)
                transaction.Dispose();
        }
        if (!isDone)
            return false;
        trainingService.AddRequest<EquipRequest, EquipResponse>(TrainingService.CreateEquipRequestForInstance(other), transaction);
        for (var i = 0; i < Mobs.Count; i++)
        {
            if (i != CurrentIndex && Mobs[i].ModelType == name)
                Mobs[i] = Wrap(other);
        }
        return true;
    }

    /// <summary>A free piece as the last swap has left it: what was put into it may have gone over.</summary>
    private T AsOwned<T>(T piece) where T : class => piece switch
    {
        PostCardInstance x when inventory.TryGetPostCard(x.ModelType, out var free) => (T)(object)free,
        AccessoryInstance x when inventory.TryGetAccessory(x.ID, out var free) => (T)(object)free,
        SubAccessoryInstance x when inventory.TryGetSubAccessory(x.ID, out var free) => (T)(object)free,
        _ => piece,
    };

    /// <summary>The gems leave the old piece first, and go into the same sockets of the new one.</summary>
    private bool Swap(
        string tag, TransferEquipmentMessage message, Func<MonsterInstance, CommonEquipable?> wornBy, CommonEquipable next,
        Func<INLInventoryTransactionEquip, MonsterInstance, bool> equip, AdjustGemsRequest place, Func<(PostCardInstanceDetails?, int, string?)> news)
    {
        if (IsViewOnly || details is null)
            return false;
        trainingService.CheckDelta(details.Instance, tag);
        var gems = message.TransferGems && wornBy(details.Instance) is { } old && (next.Gems ?? []).TrueForAll(string.IsNullOrEmpty) ? old.Gems ?? [] : [];
        if (gems.Exists(static x => !string.IsNullOrEmpty(x)))
            SetGems(wornBy, [], place);
        var isDone = Change(
            tag,
            (x, character) =>
            {
                wornBy(character)?.MoveTrainingTo(next, message.TransferPeculiarityRank, message.TransferHistoryNatureLevel);
                return equip(x, character);
            },
            message.TransferPeculiarityRank, message.TransferHistoryNatureLevel);
        // Into the new piece, or back into the old one when the new one could not be put on.
        if (gems.Exists(static x => !string.IsNullOrEmpty(x)))
            SetGems(wornBy, gems, place);
        trainingService.CheckDelta(details.Instance, tag);
        if (isDone)
            PlayEquipVoice(news());
        return isDone;
    }

    private void SetGems(Func<MonsterInstance, CommonEquipable?> wornBy, List<string> gems, AdjustGemsRequest place)
    {
        var character = details!.Instance.DeepClone();
        if (wornBy(character) is not { } piece)
            return;
        var transaction = inventory.BeginTransaction(gems.Count == 0 ? "unequip gems" : "equip gems");
        for (var socket = 0; socket < MonsterInstance.MAX_GEMS_IN_ANYTHING; socket++)
        {
            var gem = gems.ElementAtOrDefault(socket) is { Length: > 0 } name ? modelsProvider.Get<Gem>(name) : null;
            var isDone = gem is null
                ? transaction.UnequipGem(character, piece, socket, false)
                : transaction.Equip(character, piece, gem, socket, false);
            if (isDone)
                continue;
            transaction.Dispose();
            return;
        }
        details.Instance = character;
        RefreshDetails(details);
        trainingService.AddRequest<AdjustGemsRequest, AdjustGemsResponse>(
            new() { Mob = details.ModelType, PostCard = place.PostCard, Accessory = place.Accessory, SubAccessory = (piece as SubAccessoryInstance)?.ID, Gems = piece.Gems }, transaction);
    }
}
