using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One line of what a piece gives its character: an amount, or a part of what the character has.</summary>
/// <param name="FromKey">Which training of the piece gives it, unless it is the piece's own.</param>
public sealed record PieceStat(string NameKey, string Icon, double Amount, string FromKey = "", bool IsPercent = false)
{
    public bool IsAmount => !IsPercent;
    public bool IsOwn => FromKey.Length == 0;
    public bool IsTrained => !IsOwn;
}

public sealed class PieceStatCell : ListElementT<PieceStat>;

[DefaultListElement(typeof(PieceStatCell))]
public sealed class PieceStatList : ListModelContentProvider<PieceStat>;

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
        piece is PostCardInstanceDetails { LinkBonusActive: true } card ? [new("EquipmentLinkTitle", "Likes", card.LinkBonusScalarPercent, IsPercent: true)] : [];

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

public sealed class PostCardStatsDetailsViewModel : EquipmentStatsDetailsViewModel
{
    public override string NameKey => (Details as PostCardInstanceDetails)?.NameKey ?? "";

    protected override IEnumerable<PieceStat> Derived(EquipmentInstanceDetails piece)
    {
        var card = (PostCardInstanceDetails)piece;
        return [Amount(BattleStats.Atk, card.AtkFinal), Amount(BattleStats.HP, card.HPFinal)];
    }
}

public sealed class AccessoryStatsDetailsViewModel : EquipmentStatsDetailsViewModel
{
    public override string NameKey => (Details as AccessoryInstanceDetails)?.NameKey ?? "";

    protected override IEnumerable<PieceStat> Derived(EquipmentInstanceDetails piece)
    {
        var accessory = (AccessoryInstanceDetails)piece;
        yield return Amount(accessory.PrimaryStat, accessory.PrimaryStatFinal);
        if (accessory.HasSecondaryStat)
            yield return Amount(accessory.SecondaryStat, accessory.SecondaryStatFinal);
    }
}

/// <remarks>User object: the piece.</remarks>
public abstract class EquipmentStatsDetailsView<T> : UICanvasComponentView<T> where T : EquipmentStatsDetailsViewModel
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        if (GetUserObjectOrDefault<EquipmentInstanceDetails>(userObjects, 0) is { } piece)
            ViewModel.InitializeFromPlayerData(piece);
    }
}

public sealed class PostCardStatsDetailsView : EquipmentStatsDetailsView<PostCardStatsDetailsViewModel>;

public sealed class AccessoryStatsDetailsView : EquipmentStatsDetailsView<AccessoryStatsDetailsViewModel>;

/// <summary>Tells what a postcard gives only to the character that it is linked to.</summary>
public sealed partial class LinkBonusHelpViewModel(IPopupFactory popupFactory) : VisualViewModelBase
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(LinkBonusActive), nameof(IsUnlinked))] private PostCardInstanceDetails? details;
    [ObservableProperty] private Monster? miTarget;

    public bool LinkBonusActive => Details?.LinkBonusActive == true;
    public bool IsUnlinked => !LinkBonusActive;

    public void InitializeFromPlayerData(PostCardInstanceDetails card)
    {
        MiTarget = card.MonsterTarget;
        Details = card;
    }

    public void InspectTarget()
    {
        if (MiTarget is { } target)
            InfoPopups.ShowCharacter(target, popupFactory);
    }
}

/// <remarks>User object: the postcard.</remarks>
public sealed class LinkBonusHelpView : UICanvasComponentView<LinkBonusHelpViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public void DoInspectTarget() => ViewModel.InspectTarget();

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        if (GetUserObjectOrDefault<PostCardInstanceDetails>(userObjects, 0) is { } card)
            ViewModel.InitializeFromPlayerData(card);
    }
}
