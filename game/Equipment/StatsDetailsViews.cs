/*
 * Shows what a piece of equipment gives its character, and explains a postcard's link bonus. A
 * details view hands the piece it was opened with to its view model, whose Derived override turns
 * it into PieceStat lines: attack and HP for a postcard, a primary and perhaps a secondary stat
 * for an accessory. The link bonus popup works apart from these: it keeps a card with its target
 * character and can open that character's info popup.
 */
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One line of what a piece gives its character: an amount, or a part of what the character has.</summary>
/// <param name="FromKey">Which training of the piece gives it, unless it is the piece's own.</param>
public sealed record PieceStat(string NameKey, string Icon, double Amount, string FromKey = "", bool IsPercent = false)
{
    public bool IsAmount => !IsPercent;
    /// <summary>
    /// An empty FromKey marks the piece's own stat, so a line is either own or trained, never both.
    /// </summary>
    public bool IsOwn => FromKey.Length == 0;
    public bool IsTrained => !IsOwn;
}

public sealed class PieceStatCell : ListElementT<PieceStat>;

[DefaultListElement(typeof(PieceStatCell))]
public sealed class PieceStatList : ListModelContentProvider<PieceStat>;

public sealed class PostCardStatsDetailsViewModel : EquipmentStatsDetailsViewModel
{
    /// <summary>
    /// Empty until a postcard is set, since the cast gives null for no piece or another kind.
    /// </summary>
    public override string NameKey => (Details as PostCardInstanceDetails)?.NameKey ?? "";

    protected override IEnumerable<PieceStat> Derived(EquipmentInstanceDetails piece)
    {
        // This cast throws for any other kind of piece, where NameKey would just be empty.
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
        // As an iterator, this runs only while the result is enumerated, so a wrong kind of piece
        // throws then and not at the call.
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
        // Without a piece as the first user object the view model is left as it was.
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

    /// <summary>
    /// No card counts as an inactive bonus, so IsUnlinked is true before a card is set.
    /// </summary>
    public bool LinkBonusActive => Details?.LinkBonusActive == true;
    public bool IsUnlinked => !LinkBonusActive;

    public void InitializeFromPlayerData(PostCardInstanceDetails card)
    {
        // The target is set before the card, so whoever reacts to the change of Details already
        // finds the right target.
        MiTarget = card.MonsterTarget;
        Details = card;
    }

    public void InspectTarget()
    {
        // A card without a target character opens nothing.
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
