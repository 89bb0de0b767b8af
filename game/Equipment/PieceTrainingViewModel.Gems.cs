using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.Input;
using Duskmere;

namespace Nightlore;

/// <summary>The sockets of the piece. Each gem is set, taken out or raised by a request of its own.</summary>
public abstract partial class PieceTrainingViewModel
{
    private int socket;
    private PackagePayout mergePrice = new();

    /// <summary>What is in each socket.</summary>
    public GemDetails?[] Sockets => Piece?.GemsDetails ?? new GemDetails?[MonsterInstance.MAX_GEMS_IN_ANYTHING];

    /// <summary>For each socket.</summary>
    public bool[] ChosenSocket => [.. Enumerable.Range(0, MonsterInstance.MAX_GEMS_IN_ANYTHING).Select(x => x == socket)];
    public bool IsOnGems => CanTrain && Step == PieceStep.Gems;

    /// <summary>There is nothing to raise in the chosen socket, but room for a gem.</summary>
    public bool IsSocketEmpty => IsOnGems && Piece?.HasGem(socket) == false;
    public bool HasGem => IsOnGems && !IsSocketEmpty;
    public bool IsRaising => CanTrain && !IsSocketEmpty && !IsShort;

    protected abstract ImproveGemRequest GenerateImproveRequest(string gem);
    protected abstract AdjustGemsRequest BuildAdjustGemRequest();

    private void PrepareGem(EquipmentInstanceDetails next)
    {
        if (Piece!.GetGem(socket) is not { Level: < Tables.MAX_GEM_LEVEL } gem)
        {
            IsAtLimit = Piece.HasGem(socket);
            ShowCosts([]);
            return;
        }
        SetGem(next, Gem.GenerateName(gem, gem.Level + 1));
        mergePrice = new();
        var (isPossible, used) = Inventory.GetGemsForMerge(gem, mergePrice);
        var (gold, stones) = (CurrencyCost.Gold(mergePrice.Currency, Inventory), CurrencyCost.FStones(mergePrice.Currency, Inventory));
        var materials = Tables.GemsPackagePayout(gem, used);
        mergePrice.AddPayout(materials);
        isPayable = isPossible && Inventory.CanConsume(mergePrice);
        ShowCosts(
        [
            gold, stones, CurrencyCost.ImproveItems(materials.ImproveItems, Inventory, ImproveItemName.GemFragment),
            .. (materials.Gems ?? []).Select(x => new CurrencyCost(x.Value, Inventory, x.Key, InventoryCategory.FreeGems)),
        ]);
    }

    /// <summary>Free gems and fragments go into the chosen one.</summary>
    private bool MergeGem()
    {
        var gem = Piece!.GetGem(socket)!;
        var merged = Gem.GenerateName(gem, gem.Level + 1);
        if (!ChangeGems(() =>
        {
            if (!Transaction!.Consume(mergePrice) || !Transaction.Consume(InventoryCategory.TotalGems, gem.Name, 1))
                return false;
            Transaction.ReturnAmount(InventoryCategory.TotalGems, merged, 1);
            SetGem(Piece!, merged);
            return true;
        }))
            return false;
        Send<ImproveGemRequest, ImproveGemResponse>(GenerateImproveRequest(gem.Name));
        return true;
    }

    private void SetGem(EquipmentInstanceDetails piece, string gem)
    {
        List<string> gems = [.. piece.GemsList ?? []];
        gems[socket] = gem;
        piece.GemsList = gems;
    }

    private void OnSelectGem(Gem gem, int chosen)
    {
        if (!CanTrain)
            return;
        socket = chosen;
        if (!ChangeGems(() => Transaction!.Equip(Details!.Instance, Piece!.InstanceEquippable, gem, chosen, false)))
            return;
        Send<AdjustGemsRequest, AdjustGemsResponse>(BuildAdjustGemRequest());
        PlayLevelUpVoice();
    }

    /// <summary>What was done before must have arrived first.</summary>
    private bool ChangeGems(Func<bool> change)
    {
        Commit(onExit: false);
        Training.CheckDelta(Details!.Instance, Tag);
        if (change())
            return true;
        GiveUp();
        Begin(Details.ModelType);
        Prepare();
        return false;
    }

    private void Send<RequestT, ResponseT>(RequestT request) where RequestT : GameRequest where ResponseT : GameResponse, new()
    {
        Training.AddRequest<RequestT, ResponseT>(request, HandOver());
        Begin(Details!.ModelType);
        ShowStep(Tag);
        TellChange();
    }

    /// <summary>An empty socket asks at once what goes in.</summary>
    [RelayCommand]
    private void ChooseSocket(int chosen)
    {
        socket = chosen;
        Prepare();
        StepChosen?.Invoke();
        if (IsSocketEmpty)
            ExchangeGem();
    }

    [RelayCommand]
    private void ExchangeGem()
    {
        if (!IsOnGems)
            return;
        var free = new Dictionary<IInventoryKey, long>();
        Inventory.GetDict(InventoryCategory.FreeGems, free);
        var owned = free.Where(static x => x.Value > 0).Select(static x => x.Key.Key).ToHashSet();
        ListModel<Gem> gems = new([.. Catalogue.GetAll<Gem>().Where(x => owned.Contains(x.Name))]);
        var others = Sockets.Where((x, i) => i != socket && x is not null).Select(static x => x!.FamilyName).ToHashSet();
        GenericGemsSelectView.Show(Popups, gems, socket, OnSelectGem, others);
    }

    [RelayCommand]
    private void TakeGemOut()
    {
        if (HasGem && ChangeGems(() => Transaction!.UnequipGem(Details!.Instance, Piece!.InstanceEquippable, socket, false)))
            Send<AdjustGemsRequest, AdjustGemsResponse>(BuildAdjustGemRequest());
    }
}
