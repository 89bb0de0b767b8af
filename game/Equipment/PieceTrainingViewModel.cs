using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.Input;
using Duskmere;

namespace Nightlore;

/// <summary>What a player can do with a piece of equipment that a character wears.</summary>
public enum PieceStep
{
    Level,
    Rank,
    History,
    Arcane,
    Awakening,
    TakeApart,
}

/// <summary>One thing that a step takes, or gives back.</summary>
public sealed record PieceCost(CurrencyCost Cost, bool IsEnough);

/// <summary>
/// Improves one piece on one character. All kinds of steps share the screen: the chosen one tells its price, and what the character gains.
/// </summary>
public abstract partial class PieceTrainingViewModel(
    PlayerDataService playerData, INLInventoryProvider inventory, IModelMultiContainerProvider catalogue, TrainingService training, ChibiService chibis)
    : CharacterTrainingViewModel(playerData, inventory, catalogue, training, chibis)
{
    private const string Tag = "Equipment";
    private const int MostCosts = 6;

    private bool isPayable;

    public EquipmentInstanceDetails? Piece { get; private set; }

    /// <summary>The piece as the chosen step would leave it.</summary>
    public EquipmentInstanceDetails? NextPiece { get; private set; }
    public PieceStep Step { get; private set; }

    /// <summary>For each kind of step.</summary>
    public bool[] Chosen => [.. Enum.GetValues<PieceStep>().Select(x => x == Step)];

    /// <summary>Always as many as the screen has places for.</summary>
    public PieceCost?[] Costs { get; private set; } = new PieceCost?[MostCosts];
    public int Now => ValueOf(Piece);
    public int Next => ValueOf(NextPiece);
    public bool IsAtLimit { get; private set; }

    /// <summary>The player's rank is too low for the step.</summary>
    public bool NeedsRank { get; private set; }
    public bool IsTakingApart => Step == PieceStep.TakeApart;
    public bool IsImproving => CanTrain && !IsTakingApart;
    public bool CanImprove => CanTrain && !IsTakingApart && !IsAtLimit && !NeedsRank && isPayable;
    public bool CanTakeApart => CanTrain && IsTakingApart && !IsAtLimit;

    /// <summary>The player's own piece, and the server has refused nothing.</summary>
    public bool CanChange => Transaction is not null && Piece is not null;
    public virtual bool CanTrain => CanChange;
    public abstract string NameKey { get; }

    protected IModelMultiContainerProvider Catalogue { get; } = catalogue;

    /// <summary>The steps that the server doesn't know of yet.</summary>
    protected abstract ImproveCommonHeldItemRequest Pending { get; }
    protected abstract ResetCommonEquipableRequest ResetRequest { get; }

    protected override IEnumerable<string> ShownProperties =>
    [
        nameof(Piece), nameof(NextPiece), nameof(NameKey), nameof(Step), nameof(Chosen), nameof(Costs), nameof(Now), nameof(Next), nameof(IsAtLimit), nameof(NeedsRank), nameof(IsTakingApart),
        nameof(IsImproving), nameof(CanImprove), nameof(CanTakeApart), nameof(CanChange), nameof(CanTrain),
    ];

    /// <summary>One step of the chosen kind.</summary>
    public bool Improve()
    {
        if (!CanImprove || !Costs.All(x => x is null || Transaction!.Consume(x.Cost)))
            return false;
        Training.CheckDelta(Details!.Instance, Tag);
        Apply(Piece!);
        Count(Step);
        ShowStep(Tag);
        return true;
    }

    /// <summary>Hands over what was done so far, and tells the screen below.</summary>
    /// <param name="onExit">Nothing follows.</param>
    public void Commit(bool onExit)
    {
        if (Transaction is null || Details is null)
            return;
        if (Pending.CanImprove())
            Send(HandOver());
        else if (onExit)
            GiveUp();
        if (!onExit && Transaction is null)
            Begin(Details.ModelType);
        TellChange();
    }

    protected abstract EquipmentInstanceDetails? PieceOf(MonsterInstance character);
    protected abstract PackagePayout Refund(CommonEquipable piece);

    /// <summary>Sends the pending steps and begins to count anew.</summary>
    protected abstract void Send(INLInventoryTransaction transaction);

    protected virtual void Count(PieceStep step)
    {
        switch (step)
        {
            case PieceStep.Rank:
                Pending.PeculiarityRanksToAdd++;
                break;
            case PieceStep.History:
                Pending.HistoryLevelsToAdd++;
                break;
            case PieceStep.Arcane:
                Pending.ArcaneLevelsToAdd++;
                break;
        }
    }

    /// <summary>Shows the character as the screen below has changed it.</summary>
    protected void Reload()
    {
        if (Details is null || !Inventory.TryGetMonster(Details.ModelType, out var owned))
            return;
        GiveUp();
        Begin(Details.ModelType);
        Details = new(PlayerData.Rank, owned, Catalogue, Catalogue.Buffs);
        Prepare();
    }

    protected override void Prepare()
    {
        if (Details is null)
            return;
        var next = Details.DeepClone();
        (Piece, NextPiece) = (PieceOf(Details.Instance), PieceOf(next.Instance));
        (NeedsRank, isPayable, Costs) = (false, false, new PieceCost?[MostCosts]);
        if (Piece is not null && CanTrain)
            PrepareStep(Piece, NextPiece!);
        NextDetails = next;
    }

    private static bool IsTrained(EquipmentInstanceDetails piece) => piece is not { PeculiarityRank: 0, HistoryLevel: 0, ArcaneLevel: 0, GemsCount: 0 };

    private void PrepareStep(EquipmentInstanceDetails piece, EquipmentInstanceDetails next)
    {
        IsAtLimit = Step switch
        {
            PieceStep.Level => piece.IsAtMaxTrack,
            PieceStep.History => piece.IsHistoryMaxed,
            PieceStep.Arcane => piece.IsArcaneMaxed,
            PieceStep.Awakening => piece is not PostCardInstanceDetails { IsFullyAwake: false },
            PieceStep.TakeApart => !IsTrained(piece),
            _ => false,
        };
        if (IsAtLimit)
            return;
        if (IsTakingApart)
        {
            ShowCosts(RefundLines(Refund(piece.InstanceEquippable)), isRefund: true);
            next.InstanceEquippable.ResetHeldItems();
            return;
        }
        Apply(next);
        NeedsRank = Step switch { PieceStep.Level => !next.CanEquipLevel, PieceStep.Rank => piece.IsAtCurrentMaxPeculiarityRank, _ => false };
        if (NeedsRank)
            return;

        using var costs = Step switch
        {
            PieceStep.Level => piece.CreateTrackCosts(Inventory),
            PieceStep.Rank => piece.CreatePeculiarityRankCosts(Inventory),
            PieceStep.Awakening => ((PostCardInstanceDetails)piece).CreateAwakeningCosts(Inventory),
            _ => piece.CreateResearchCosts(Inventory),
        };
        isPayable = Step switch { PieceStep.History => costs.CanSpendHistory(), PieceStep.Arcane => costs.CanSpendArcane(), _ => costs.CanSpend() };
        ShowCosts(Step switch { PieceStep.History => [costs.BottledHistoryLight], PieceStep.Arcane => [costs.ArcaneLight, costs.EmptyBottle], _ => costs.Lines }, isRefund: false);
    }

    private void ShowCosts(IEnumerable<CurrencyCost> lines, bool isRefund)
    {
        PieceCost[] shown = [.. lines.Where(static x => x.Show).Select(x => new PieceCost(x, isRefund || Inventory.CanConsume(x)))];
        Costs = [.. shown, .. new PieceCost?[Math.Max(MostCosts - shown.Length, 0)]];
    }

    private IEnumerable<CurrencyCost> RefundLines(PackagePayout refund) =>
    [
        CurrencyCost.ImproveItems(refund.ImproveItems, Inventory, ImproveItemName.PeculiarDust),
        CurrencyCost.ImproveItems(refund.ImproveItems, Inventory, ImproveItemName.RarePeculiarDust),
        CurrencyCost.ImproveItems(refund.ImproveItems, Inventory, ImproveItemName.BottledHistoryLight),
        CurrencyCost.Tickets(refund.Tickets, Inventory, Constants.ARCANE_LIGHT),
        CurrencyCost.Tickets(refund.Tickets, Inventory, Constants.EMPTY_BOTTLE),
        CurrencyCost.Gold(refund.Currency, Inventory),
    ];

    private void Apply(EquipmentInstanceDetails piece)
    {
        switch (Step)
        {
            case PieceStep.Level:
                piece.Track++;
                break;
            case PieceStep.Rank:
                piece.PeculiarityRank++;
                break;
            case PieceStep.History:
                piece.HistoryLevel++;
                break;
            case PieceStep.Arcane:
                piece.ArcaneLevel++;
                break;
            case PieceStep.Awakening:
                ((PostCardInstanceDetails)piece).Awakening++;
                break;
        }
    }

    private int ValueOf(EquipmentInstanceDetails? piece) => piece is null ? 0 : Step switch
    {
        PieceStep.Level => piece.Level,
        PieceStep.History => piece.HistoryLevel,
        PieceStep.Arcane => piece.ArcaneLevel,
        PieceStep.Awakening => (piece as PostCardInstanceDetails)?.Awakening ?? 0,
        _ => piece.PeculiarityRankDisplay,
    };

    [RelayCommand]
    private void ChooseStep(int step)
    {
        Step = (PieceStep)step;
        Prepare();
    }

    /// <summary>Everything that was put into the piece comes back, with its gems. Its levels stay.</summary>
    [RelayCommand]
    private void TakeApart()
    {
        if (!CanTakeApart)
            return;
        // What is taken apart must have arrived there first.
        Commit(onExit: false);
        var piece = Piece!.InstanceEquippable;
        foreach (var gem in (piece.Gems ?? []).Where(static x => !string.IsNullOrEmpty(x)))
            Transaction!.ReturnAmount(InventoryCategory.FreeGems, gem, 1);
        Transaction!.AddAmount(Refund(piece));
        piece.ResetHeldItems();
        Training.AddRequest<ResetCommonEquipableRequest, ImproveResponse>(ResetRequest, HandOver());
        Begin(Details!.ModelType);
        ShowStep(Tag);
        TellChange();
    }
}
