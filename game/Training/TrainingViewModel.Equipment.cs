using Brindle.Battle;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What the character puts on and takes off. All of it shows at once, and the service sends what the character wears then.</summary>
public sealed partial class TrainingViewModel
{
    public bool CanUnequipAll => CanTrain && details is { HoldsEquipments: true };
    public bool CanUnequipAllEquipments => CanUnequipAll;
    public bool CanUnequipAllSpirits => CanTrain && details is { HoldsSpirits: true };

    public void OnSelectPostCard(PostCardInstanceDetails chosen)
    {
        if (CanWear(chosen, "LevelTooLowToEquipPostCard"))
            PutOn("OnSelectPostCard", (x, character) => x.Equip(character, chosen.Instance, false), () => (PostCardDetails, chosen.SetCount, chosen.SetName));
    }

    public void OnSelectMainAccessory(AccessoryInstanceDetails chosen)
    {
        if (chosen is MainAccessoryInstanceDetails main && CanWear(chosen, "LevelTooLowToEquipAccessory"))
            PutOn("OnSelectMainAccessory", (x, character) => x.Equip(character, main.Instance, false),
                () => (null, main.SetCount(modelsProvider), main.SetName));
    }

    public void OnSelectSubAccessoryPerfume(AccessoryInstanceDetails chosen) => SelectSubAccessory(chosen, EquipRules.Perfume, "OnSelectSubAccessoryPerfume");

    public void OnSelectSubAccessoryBroche(AccessoryInstanceDetails chosen) => SelectSubAccessory(chosen, EquipRules.Brooch, "OnSelectSubAccessoryBroche");

    public void OnSelectSpirit(SpiritInstanceDetails chosen, int slot)
    {
        if (chosen.CanSwap(slot))
            PutOn("OnSelectSpirit" + slot, (x, character) => x.Equip(character, chosen.Instance, slot, false), static () => default);
        else
            popupFactory.ShowWarningPopupOnTopForKeyAsync("UI/SpiritTwice").Forget();
    }

    /// <summary>The postcard's screen has trained the card, and is closing.</summary>
    public void OnChangedPostCard(PostCardInstanceDetails changed, bool unequip)
    {
        if (details is null || IsViewOnly)
            return;
        if (unequip)
        {
            OnUnequipPostCard(changed.Instance);
            return;
        }
        details.Instance.PostCard = changed.Instance;
        RefreshDetails(details);
    }

    public void OnChangedAccessory(AccessoryInstanceDetails changed, int slot, bool unequip)
    {
        if (details is null || IsViewOnly)
            return;
        switch (changed)
        {
            case MainAccessoryInstanceDetails main when unequip:
                OnUnequipMainAccessory(main.Instance);
                return;
            case SubAccessoryInstanceDetails sub when unequip:
                OnUnequipSubAccessory(sub.Instance, slot);
                return;
            case MainAccessoryInstanceDetails main:
                details.Instance.MainAccessory = main.Instance;
                break;
            case SubAccessoryInstanceDetails sub when details.Instance.SubAccessories?.ElementAtOrDefault(slot) is not null:
                details.Instance.SubAccessories[slot] = sub.Instance;
                break;
        }
        RefreshDetails(details);
    }

    public void OnChangedSpirit(SpiritInstanceDetails changed, int slot, bool unequip)
    {
        if (details is null || IsViewOnly)
            return;
        if (unequip)
        {
            OnUnequipSpirit(changed.Instance, slot);
            return;
        }
        if (details.Instance.Spirit?.ElementAtOrDefault(slot) is not null)
            details.Instance.Spirit[slot] = changed.Instance;
        RefreshDetails(details);
    }

    public void OnUnequipPostCard(PostCardInstance? worn) => Change("UnEquipPostcard", (x, character) => x.Unequip(character, worn, false));

    public void OnUnequipMainAccessory(AccessoryInstance? worn) => Change("OnUnequipMainAccessory", (x, character) => x.Unequip(character, worn, false));

    public void OnUnequipSubAccessory(SubAccessoryInstance? worn, int slot) =>
        Change("OnUnequipSubAccessory", (x, character) => x.Unequip(character, worn, slot, false));

    public void OnUnequipSpirit(SpiritInstance? worn, int slot) => Change("OnUnequipSpirit", (x, character) => x.Unequip(character, worn, slot, false));

    /// <summary>Puts on what is better than what is worn. When enhancements would stay behind, the player is asked what goes over.</summary>
    [RelayCommand]
    private void EquipAll()
    {
        if (details is null || IsViewOnly)
            return;
        var (postCard, main) = (trainingService.FindBetterPostcard(details), trainingService.FindBetterMainAccessory(details));
        var perfume = trainingService.FindBetterSubAccessory(details, SubAccessoryType.Perf, EquipRules.Perfume);
        var broche = trainingService.FindBetterSubAccessory(details, SubAccessoryType.Broc, EquipRules.Brooch);
        if (postCard is null && main is null && perfume is null && broche is null)
            return;
        if (PostCardDetails?.CanTransferFromThisTo(postCard) == true || MainAccessoryDetails?.CanTransferFromThisTo(main) == true
            || SubAccessoryPerfumeDetails?.CanTransferFromThisTo(perfume) == true || SubAccessoryBrocheDetails?.CanTransferFromThisTo(broche) == true)
        {
            BulkTransferView.Show(popupFactory, save, details, postCard, main, perfume, broche, OnSwapPostCard, OnSwapAccessory);
            return;
        }

        var (wasLinked, hadSetBonus) = (IsLinked, HasSetBonus);
        var isDone = Change("EquipAllEquipment", (x, character) =>
            (postCard is null || x.Equip(character, postCard.Instance, false))
            && (main is null || x.Equip(character, main.Instance, false))
            && (perfume is null || x.Equip(character, perfume, EquipRules.Perfume, false))
            && (broche is null || x.Equip(character, broche, EquipRules.Brooch, false)));
        if (isDone)
            PlayEquipVoice(IsLinked && !wasLinked, HasSetBonus && !hadSetBonus);
    }

    [RelayCommand]
    private void EquipAllSpirits()
    {
        if (Change("EquipAllSpirits", (x, character) => x.EquipAllSpirits(character, modelsProvider, false)))
            PlayEquipVoice(linkBonusActivated: false, setBonusActivated: false);
    }

    [RelayCommand(CanExecute = nameof(CanUnequipAll))]
    private void UnequipAll() => Change("UnequipAllEquipment", static (x, character) => x.UnequipAllEquipment(character, false));

    [RelayCommand(CanExecute = nameof(CanUnequipAllSpirits))]
    private void UnequipAllSpirits() => Change("UnequipAllSpirits", static (x, character) => x.UnequipAllSpirits(character, false));

    private bool IsLinked => PostCardDetails?.LinkBonusActive == true;
    private bool HasSetBonus => SetModels.Exists(x => modelsProvider.BattleStatsProvider.GetSetScalars(x.Name!).ContainsKey(x.Count));

    private void SelectSubAccessory(AccessoryInstanceDetails chosen, int slot, string tag)
    {
        if (chosen is SubAccessoryInstanceDetails sub)
            PutOn(tag, (x, character) => x.Equip(character, sub, slot, false), () => (null, sub.SetCount(modelsProvider), sub.SetName));
    }

    private bool CanWear(EquipmentInstanceDetails piece, string refusal)
    {
        if (piece.CanEquip)
            return true;
        popupFactory.ShowWarningPopupOnTopForKeyAsync(piece.CanEquipLevel ? "UI/EquipmentUnfit" : "UI/" + refusal).Forget();
        return false;
    }

    /// <param name="tag">Names the change for the note that shows the gain in power.</param>
    /// <param name="change">Asked for what is new about the character once it wears the piece.</param>
    /// <param name="news">The new card, and how many pieces of which set count now.</param>
    private void PutOn(string tag, Func<INLInventoryTransactionEquip, MonsterInstance, bool> change,
        Func<(PostCardInstanceDetails? Card, int SetCount, string? Set)> news)
    {
        if (Change(tag, change))
            PlayEquipVoice(news());
    }

    /// <summary>Glad of a bonus that this very piece has brought.</summary>
    private void PlayEquipVoice((PostCardInstanceDetails? Card, int SetCount, string? Set) news)
    {
        var bonuses = news.Set is null ? [] : modelsProvider.BattleStatsProvider.GetSetScalars(news.Set);
        PlayEquipVoice(news.Card?.LinkBonusActive == true,
            bonuses.ContainsKey(news.SetCount) && (news.SetCount == 1 || !bonuses.ContainsKey(news.SetCount - 1)));
    }

    /// <summary>Changes a copy, which the character becomes only if every part of the change went well.</summary>
    private bool Change(string tag, Func<INLInventoryTransactionEquip, MonsterInstance, bool> change, bool transferRank = false, bool transferResearch = false)
    {
        if (IsViewOnly || details is null)
            return false;
        var character = details.Instance.DeepClone();
        trainingService.CheckDelta(details.Instance, tag);
        var transaction = inventory.BeginTransaction($"{tag} {details.ModelType}");
        try
        {
            if (!change((INLInventoryTransactionEquip)transaction, character))
            {
                transaction.Dispose();
                return false;
            }
        }
        catch (APIClientException e)
        {
            transaction.Dispose();
            if (e.MessageKey.Length > 0)
                popupFactory.ShowWarningPopupOnTopForKeyAsync("UI/" + e.MessageKey, args: e.Args).Forget();
            return false;
        }
        catch
        {
            transaction.Dispose();
            throw;
        }

        details.Instance = character;
        RefreshDetails(details);
        var request = TrainingService.CreateEquipRequestForInstance(character);
        (request.TransferPeculiarityRank, request.TransferHistoryNatureLevel) = (transferRank, transferResearch);
        trainingService.AddRequest<EquipRequest, EquipResponse>(request, transaction);
        trainingService.CheckDelta(character, tag);
        return true;
    }

    private void PlayEquipVoice(bool linkBonusActivated, bool setBonusActivated)
    {
        var timing = setBonusActivated ? ChibiVoiceTiming.EquipSetBonus : linkBonusActivated ? ChibiVoiceTiming.EquipLinkBonus : ChibiVoiceTiming.Equip;
        if (details?.SystemVoiceName is { } voice)
            chibiService.PlayRandomVoiceForTimingAsync(voice, timing, this, stopExistingVoices: true).Forget();
    }
}
