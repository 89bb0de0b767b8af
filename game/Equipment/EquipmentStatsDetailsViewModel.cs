using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;

namespace Nightlore;

/// <summary>Everything that a piece gives to the character who wears it.</summary>
public abstract partial class EquipmentStatsDetailsViewModel : VisualViewModelBase
{
    private static readonly BattleStats[] basics = [BattleStats.Vitality, BattleStats.WillPower, BattleStats.Strength, BattleStats.Intelligence];

    [ObservableProperty, NotifyPropertyChangedFor(nameof(NameKey))] private EquipmentInstanceDetails? details;
    [ObservableProperty] private ListModel<PieceStat> stats = [];

    public abstract string NameKey { get; }

    public void InitializeFromPlayerData(EquipmentInstanceDetails piece)
    {
        Details = piece;
        Stats = new([.. Derived(piece), .. basics.Select(x => Amount(x, piece.CalculateFinal(x))), .. Link(piece), .. Research(piece), .. Gems(piece)]);
    }

    protected abstract IEnumerable<PieceStat> Derived(EquipmentInstanceDetails piece);

    protected static PieceStat Amount(BattleStats stat, double amount) => new(stat.ToString(), stat.ToString(), amount);

    private static IEnumerable<PieceStat> Link(EquipmentInstanceDetails piece) =>
        piece is PostCardInstanceDetails { LinkBonusActive: true } card
            ? [new("EquipmentLinkTitle", "Likes", card.LinkBonusScalarPercent, IsPercent: true)] : [];

    private static IEnumerable<PieceStat> Research(EquipmentInstanceDetails piece)
    {
        if (piece.HistoryLevel > 0)
            yield return new(piece.HistoryStatName, piece.HistoryStatIconAsset, piece.HistoryLevelBonusPercent, "EquipmentHistory", IsPercent: true);
        if (piece.ArcaneLevel > 0)
            yield return new(piece.ArcaneStatName, piece.ArcaneStatIconAsset, piece.ArcaneLevelBonusPercent, "EquipmentArcane", IsPercent: true);
    }

    private static IEnumerable<PieceStat> Gems(EquipmentInstanceDetails piece) =>
        piece.GemsDetails.OfType<GemDetails>().Select(static x => new PieceStat(x.StatNameKey, x.StatIconAsset, x.StatValue, "Gems"));
}
