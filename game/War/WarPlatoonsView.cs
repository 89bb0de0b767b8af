using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A row in a list of teams.</summary>
/// <param name="Number">Place in the castle's order, or the team's own number in the list of the player's teams.</param>
/// <param name="IsOwn">The row is in the list of the player's teams, not in a castle's.</param>
/// <param name="StatusKey">Text of "UI" that takes the castle's name; null for a team that is free.</param>
public sealed record WarPlatoonRow(
    string Key, int Number, bool IsOwn, string Owner, long Power, int Lives, List<Monster> Team, string? StatusKey, string CastleKey, bool IsAway, bool Attacks,
    bool CanDeploy, bool ShowsMoves, bool CanMoveUp, bool CanMoveDown)
{
    public bool HasOwner => !IsOwn;
    public bool CanAttack => CanDeploy && Attacks;
    public bool CanDefend => CanDeploy && !Attacks;
    public bool HasLives => Lives > 0;
    public bool IsExhausted => IsOwn && !IsAway && !HasLives;

    /// <summary>True for an own team that is away or has no lives left.</summary>
    public bool IsUnavailable => IsOwn && (IsAway || !HasLives);

    public bool Equals(WarPlatoonRow? other) =>
        other is not null && (Key, Number, Owner, Power, Lives, StatusKey, CastleKey, Attacks, CanDeploy, ShowsMoves, CanMoveUp, CanMoveDown)
            == (other.Key, other.Number, other.Owner, other.Power, other.Lives, other.StatusKey, other.CastleKey, other.Attacks, other.CanDeploy,
                other.ShowsMoves, other.CanMoveUp, other.CanMoveDown);

    public override int GetHashCode() => Key.GetHashCode(StringComparison.Ordinal);
}

/// <remarks>User objects: the war screen's number, the castle, what the list is for, and whether it is about attacking.</remarks>
public sealed class WarPlatoonsView : UICanvasComponentView<WarPlatoonsViewModel>
{
    private const float SecondsOfNote = 1;
    private const float NoteRises = 40;

    /// <summary>The note that rises from the button after a team was sent.</summary>
    [Authored] private CanvasGroup noteTemplate = null!;

    /// <summary>Tells how many teams are on this side of the castle.</summary>
    [Authored] private LocalizeTextEvent notice = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.SimpleFade;

    [Wired]
    public void ToggleHeaderNotice() => ViewModel.ActiveHeaderNotice ^= true;

    [Wired]
    public void ToggleBottomFooterNotice() => ViewModel.ActiveFooterNotice ^= true;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.Sent = ShowNote;
        ViewModel.PropertyChanged += (_, e) =>
        {
            if (e.PropertyName == nameof(ViewModel.IsAttack) && !IsDestroyed)
                ShowSide();
        };
        ViewModel.Initialize(
            GetUserObjectOrDefault<int>(userObjects, 0), GetUserStringOrDefault(userObjects, 1)!,
            GetUserObjectOrDefault<WarPlatoonListDetail.ActionType>(userObjects, 2), GetUserObjectOrDefault<bool>(userObjects, 3));
        ShowSide();
    }

    private void ShowSide() =>
        notice.SetTableAndEntryFromPath(ViewModel.IsAttack ? "UI/WarPlatoonTopNoticeAttackersFormat" : "UI/WarPlatoonTopNoticeDefendersFormat");

    private void ShowNote(WarPlatoonRow row)
    {
        if (GetComponentsInChildren<WarPlatoonsListElement>().Find(x => x.Item == row) is not { } cell)
            return;
        var note = ObjectCopier.Copy(noteTemplate.SceneObject, Transform).GetComponent<CanvasGroup>()!;
        var from = cell.SendButton.Position;
        (note.Transform.Position, note.Transform.LocalScale) = (from, System.Numerics.Vector3.Zero);
        var there = note.Transform.LocalPosition;
        Tween.Scale(note.Transform, System.Numerics.Vector3.One, 0.8f * SecondsOfNote).Ease("OutBack");
        Tween.MoveLocalY(note.Transform, there.Y + NoteRises, 0.4f * SecondsOfNote).Ease("OutCubic");
        Tween.Alpha(note, 1, 0.1f * SecondsOfNote);
        Tween.Alpha(note, 0, 0.2f * SecondsOfNote).After(0.8f * SecondsOfNote).Then(note.SceneObject.Destroy);
    }
}

[DefaultListElement(typeof(WarPlatoonsListElement))]
public sealed class WarPlatoonsContentProvider : ListModelContentProvider<WarPlatoonRow>;

public sealed class WarPlatoonsListElement : CommandListElement<WarPlatoonRow>
{
    [Authored] private PropertyBindingReference<IRelayCommand<WarPlatoonRow>> m_Deploy = new("DeployCommand, Source: WarPlatoonsView");
    [Authored] private PropertyBindingReference<IRelayCommand<WarPlatoonRow>> m_Up = new("MoveUpCommand, Source: WarPlatoonsView");
    [Authored] private PropertyBindingReference<IRelayCommand<WarPlatoonRow>> m_Down = new("MoveDownCommand, Source: WarPlatoonsView");
    [Authored] private Transform sendButton = null!;

    public Transform SendButton => sendButton;

    [Wired]
    public void DoDeploy() => Run(m_Deploy, Item!);

    [Wired]
    public void DoMoveUp() => Run(m_Up, Item!);

    [Wired]
    public void DoMoveDown() => Run(m_Down, Item!);
}

/// <summary>Names the castle to which a team is on its way, or where it fights.</summary>
public sealed class WarPlatoonStatus : BoundWidget<WarPlatoonRow>
{
    [Authored] private PropertyBindingReference<WarPlatoonRow> m_Row = new("Item");

    protected override PropertyBindingReference<WarPlatoonRow> Reference => m_Row;

    protected override void OnValue(WarPlatoonRow? row)
    {
        if (row?.StatusKey is not { } key || GetComponent<LocalizeTextEvent>() is not { } text)
            return;
        var (table, entry) = WarConstants.SplitTableAndEntryFromKey(row.CastleKey);
        text.SetLocalizedArg("0", table!, entry, dontRefresh: true);
        text.SetTableAndEntryFromPath($"UI/{key}");
    }
}
