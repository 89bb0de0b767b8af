using Duskmere;

namespace Nightlore;

/// <summary>Everything in which the kinds of steps differ. Only gems go their own way: there it is the chosen socket that counts.</summary>
internal abstract class PieceStepRules
{
    private static readonly Dictionary<PieceStep, PieceStepRules> all = new()
    {
        [PieceStep.Level] = new LevelRules(), [PieceStep.Rank] = new RankRules(), [PieceStep.History] = new HistoryRules(),
        [PieceStep.Arcane] = new ArcaneRules(), [PieceStep.Awakening] = new AwakeningRules(),
    };

    public static PieceStepRules Of(PieceStep step) => all[step];

    /// <summary>How far the step leads in the end.</summary>
    public abstract int HighestOf(EquipmentInstanceDetails? piece);
    public abstract int ValueOf(EquipmentInstanceDetails piece);
    public abstract void Apply(EquipmentInstanceDetails piece);

    /// <summary>No further step is possible, whatever the player does.</summary>
    public abstract bool IsAtLimit(EquipmentInstanceDetails piece, PlayerProfile player);

    /// <summary>The player's rank is too low for it.</summary>
    /// <param name="next">The piece after the step.</param>
    public virtual bool NeedsRank(EquipmentInstanceDetails piece, EquipmentInstanceDetails next) => false;

    /// <summary>It can be taken now, and changes something.</summary>
    public abstract bool IsPossible(EquipmentInstanceDetails piece, INLInventoryProvider inventory);

    /// <summary>Hold a transaction until they are disposed.</summary>
    public abstract EquippableInstanceCosts CostsOf(EquipmentInstanceDetails piece, INLInventoryProvider inventory);
    public virtual bool CanPay(EquippableInstanceCosts costs) => costs.CanSpend();
    public virtual IEnumerable<CurrencyCost> LinesOf(EquippableInstanceCosts costs) => costs.Lines;

    private sealed class LevelRules : PieceStepRules
    {
        public override int HighestOf(EquipmentInstanceDetails? piece) => piece?.MaxLevel ?? 0;
        public override int ValueOf(EquipmentInstanceDetails piece) => piece.Level;
        public override void Apply(EquipmentInstanceDetails piece) => piece.Track++;
        public override bool IsAtLimit(EquipmentInstanceDetails piece, PlayerProfile player) => piece.IsAtMaxTrack;
        public override bool NeedsRank(EquipmentInstanceDetails piece, EquipmentInstanceDetails next) => !next.CanEquipLevel;
        public override bool IsPossible(EquipmentInstanceDetails piece, INLInventoryProvider inventory) => piece.CanLevelUp(inventory);
        public override EquippableInstanceCosts CostsOf(EquipmentInstanceDetails piece, INLInventoryProvider inventory) => piece.CreateTrackCosts(inventory);
    }

    private sealed class RankRules : PieceStepRules
    {
        public override int HighestOf(EquipmentInstanceDetails? piece) => piece?.MaxPeculiarityRankDisplay ?? 0;
        public override int ValueOf(EquipmentInstanceDetails piece) => piece.PeculiarityRankDisplay;
        public override void Apply(EquipmentInstanceDetails piece) => piece.PeculiarityRank++;
        public override bool IsAtLimit(EquipmentInstanceDetails piece, PlayerProfile player) => piece.IsAtCurrentMaxPeculiarityRank && player.IsAtMaxPlayerRank;
        public override bool NeedsRank(EquipmentInstanceDetails piece, EquipmentInstanceDetails next) => piece.IsAtCurrentMaxPeculiarityRank;
        public override bool IsPossible(EquipmentInstanceDetails piece, INLInventoryProvider inventory) => piece.CanImprovePeculiarityRank(inventory);
        public override EquippableInstanceCosts CostsOf(EquipmentInstanceDetails piece, INLInventoryProvider inventory) =>
            piece.CreatePeculiarityRankCosts(inventory);
    }

    private sealed class HistoryRules : PieceStepRules
    {
        public override int HighestOf(EquipmentInstanceDetails? piece) => Tables.MAX_HISTORY_LEVEL;
        public override int ValueOf(EquipmentInstanceDetails piece) => piece.HistoryLevel;
        public override void Apply(EquipmentInstanceDetails piece) => piece.HistoryLevel++;
        public override bool IsAtLimit(EquipmentInstanceDetails piece, PlayerProfile player) => piece.IsHistoryMaxed;
        public override bool IsPossible(EquipmentInstanceDetails piece, INLInventoryProvider inventory) => piece.CanImproveResearch_History(inventory);
        public override EquippableInstanceCosts CostsOf(EquipmentInstanceDetails piece, INLInventoryProvider inventory) => piece.CreateResearchCosts(inventory);
        public override bool CanPay(EquippableInstanceCosts costs) => costs.CanSpendHistory();
        public override IEnumerable<CurrencyCost> LinesOf(EquippableInstanceCosts costs) => [costs.BottledHistoryLight];
    }

    private sealed class ArcaneRules : PieceStepRules
    {
        public override int HighestOf(EquipmentInstanceDetails? piece) => Tables.MAX_ARCANE_LEVEL;
        public override int ValueOf(EquipmentInstanceDetails piece) => piece.ArcaneLevel;
        public override void Apply(EquipmentInstanceDetails piece) => piece.ArcaneLevel++;
        public override bool IsAtLimit(EquipmentInstanceDetails piece, PlayerProfile player) => piece.IsArcaneMaxed;
        public override bool IsPossible(EquipmentInstanceDetails piece, INLInventoryProvider inventory) => piece.CanImproveResearch_Arcane(inventory);
        public override EquippableInstanceCosts CostsOf(EquipmentInstanceDetails piece, INLInventoryProvider inventory) => piece.CreateResearchCosts(inventory);
        public override bool CanPay(EquippableInstanceCosts costs) => costs.CanSpendArcane();
        public override IEnumerable<CurrencyCost> LinesOf(EquippableInstanceCosts costs) => [costs.ArcaneLight, costs.EmptyBottle];
    }

    /// <summary>For postcards only.</summary>
    private sealed class AwakeningRules : PieceStepRules
    {
        public override int HighestOf(EquipmentInstanceDetails? piece) => Tables.MAX_AWAKENING;
        public override int ValueOf(EquipmentInstanceDetails piece) => (piece as PostCardInstanceDetails)?.Awakening ?? 0;
        public override void Apply(EquipmentInstanceDetails piece) => ((PostCardInstanceDetails)piece).Awakening++;
        public override bool IsAtLimit(EquipmentInstanceDetails piece, PlayerProfile player) => piece is not PostCardInstanceDetails { IsFullyAwake: false };
        public override bool IsPossible(EquipmentInstanceDetails piece, INLInventoryProvider inventory) =>
            piece is PostCardInstanceDetails card && card.CanImproveAwakening(inventory);
        public override EquippableInstanceCosts CostsOf(EquipmentInstanceDetails piece, INLInventoryProvider inventory) =>
            ((PostCardInstanceDetails)piece).CreateAwakeningCosts(inventory);
    }
}
