using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A row in a list of teams.</summary>
/// <param name="Number">Place in the castle's order, or the team's own number in the list of the player's teams.</param>
/// <param name="IsOwn">The row is in the list of the player's teams, not in a castle's.</param>
/// <param name="StatusKey">Text of "UI" that takes the castle's name; null for a team that is free.</param>
public sealed record WarPlatoonRow(
    string Key, int Number, bool IsOwn, string Owner, long Power, int Lives, List<Monster> Team, string? StatusKey, string CastleKey, bool IsAway, bool Attacks, bool CanDeploy, bool ShowsMoves, bool CanMoveUp, bool CanMoveDown)
{
    public bool HasOwner => !IsOwn;
    public bool CanAttack => CanDeploy && Attacks;
    public bool CanDefend => CanDeploy && !Attacks;
    public bool HasLives => Lives > 0;
    public bool IsExhausted => IsOwn && !IsAway && !HasLives;

    /// <summary>True for an own team that is away or has no lives left.</summary>
    public bool IsUnavailable => IsOwn && (IsAway || !HasLives);

    public bool Equals(WarPlatoonRow? other) =>
        other is not null && (Key, Number, Power, Lives, StatusKey, CastleKey, Attacks, CanDeploy, ShowsMoves, CanMoveUp, CanMoveDown)
            == (other.Key, other.Number, other.Power, other.Lives, other.StatusKey, other.CastleKey, other.Attacks, other.CanDeploy, other.ShowsMoves, other.CanMoveUp, other.CanMoveDown);

    public override int GetHashCode() => Key.GetHashCode(StringComparison.Ordinal);
}

/// <summary>Lists the player's teams, to send one to a castle, or all teams of one side in the order in which they fight.</summary>
public sealed partial class WarPlatoonsViewModel(WarService warService, IPopupFactory popups, IModelContainerProvider<Monster> monsters) : VisualViewModelBase
{
    private WarViewModel? war;
    private WarPlatoonListDetail? list;

    [ObservableProperty] private List<WarPlatoonRow> platoons = [];
    [ObservableProperty] private string titleKey = "WarPlatoonDeployTitleKey";
    [ObservableProperty] private string emptyKey = "WarPlatoonEmptyDeploy";
    [ObservableProperty] private string castleKey = "UI/Nothing";
    [ObservableProperty] private bool isEmpty;
    [ObservableProperty] private int count;
    [ObservableProperty] private int maxCount;
    [ObservableProperty] private bool isDeploying;

    /// <summary>The teams, or those to be sent, are on the attacker's side.</summary>
    [ObservableProperty] private bool isAttack;

    /// <summary>The notices above and below the teams. The lower one tells a player of the castle's house whose role may not change the order.</summary>
    [ObservableProperty] private bool activeHeaderNotice = true;
    [ObservableProperty] private bool activeFooterNotice;

    /// <summary>Called when a team has been sent.</summary>
    public Action<WarPlatoonRow>? Sent { get; set; }

    public void Initialize(int trackingId, string castle, WarPlatoonListDetail.ActionType action, bool attack)
    {
        war = warService.TrackedWarViewModel(trackingId);
        if (war is null)
            return;
        IsDeploying = action == WarPlatoonListDetail.ActionType.Deploy;
        TitleKey = IsDeploying ? "WarPlatoonDeployTitleKey" : attack ? "WarPlatoonAttackersTitleKey" : "WarPlatoonDefendersTitleKey";
        EmptyKey = IsDeploying ? "WarPlatoonEmptyDeploy" : attack ? "WarPlatoonEmptyAttack" : "WarPlatoonEmptyDefend";
        list = war.CreatePlatoonList(castle, action, attack);
        list.OnPlatoonChanged = Refresh;
        ActiveFooterNotice = !IsDeploying && !attack && war.GetCastleDetails(castle)?.PlayerOwned == true && !war.CanPlayerRoleReorderPlatoons;
        Refresh();
    }

    /// <summary>Meanwhile, the player may have strengthened a team.</summary>
    public override void OnReturned()
    {
        if (list is not null)
            Refresh();
    }

    public override void OnExited()
    {
        if (list is null)
            return;
        list.OnPlatoonChanged = null;
        war!.ReturnPlatoonSection(list);
    }

    /// <summary>Opens the screen on which teams are put together.</summary>
    [RelayCommand]
    private Task ShowTeams() => popups.ShowPopupOnTopByAddressAsync("TeamManagement");

    [RelayCommand]
    private async Task Deploy(WarPlatoonRow row)
    {
        if (list is null || war is null || !CanDeploy(row.Key))
            return;
        war.Weigh(row.Key);
        var request = war.RequestDeployOnCastleAsync(list.CastleId, row.Key, list.Attack);
        Sent?.Invoke(row);
        list.SetLocalChangeInCastle(row.Key);
        if (!await request)
            list.TakeBack();
    }

    [RelayCommand]
    private Task MoveUp(WarPlatoonRow row) => MoveAsync(row, -1);

    [RelayCommand]
    private Task MoveDown(WarPlatoonRow row) => MoveAsync(row, 1);

    private async Task MoveAsync(WarPlatoonRow row, int direction)
    {
        if (list is null || war is null || !CanMove(row.Key, direction))
            return;
        list.MovePlatoon(row.Key, direction);
        if (!await war.RequestMovePlatoonOnCastleAsync(list.CastleId, row.Key, direction))
            list.TakeBack();
    }

    /// <summary>True in lists of the player's own house, in phases in which teams may be moved.</summary>
    private bool ShowsMoves(WarCastleDetails? castle) =>
        list is { Action: WarPlatoonListDetail.ActionType.Reorder, Attack: var attack } && (attack ? castle?.PlayerAttacks : castle?.PlayerOwned) == true && war!.CanReorderPlatoonsAtWarPhase;

    private bool CanDeploy(string key) =>
        war!.CanDeployPlatoonsAtCurrentWarPhase(list!.Attack) && war.CanDeployPlatoon(list.CastleId, key, list.Attack) && list.InCastleOverrideOrDefault(key) is null;

    /// <summary>Only defenders of an own castle can be moved, and only by roles that may do so.</summary>
    private bool CanMove(string key, int direction) =>
        list is { Action: WarPlatoonListDetail.ActionType.Reorder, Attack: false } && war!.CanPlayerRoleReorderPlatoons && war.CanReorderPlatoonsAtWarPhase
        && war.GetCastleDetails(list.CastleId)?.PlayerOwned == true && war.CanMovePlatoonInList(list.Platoons, key, direction);

    private void Refresh()
    {
        var castle = war!.GetCastleDetails(list!.CastleId);
        (CastleKey, IsAttack) = (castle?.NameKey ?? "UI/Nothing", list.Attack);
        (Count, MaxCount) = IsAttack ? (castle?.AttackersCounter ?? 0, castle?.AttackersMax ?? 0) : (castle?.DefendersCounter ?? 0, castle?.DefendersMax ?? 0);
        List<WarPlatoonRow> rows = [.. list.Platoons.Select(RowOf)];
        if (!rows.SequenceEqual(Platoons))
            Platoons = rows;
        IsEmpty = rows.Count == 0;
    }

    private WarPlatoonRow RowOf(string key, int place)
    {
        var (summary, team) = (war!.GetPlatoonClientSummary(key), war.GetPlatoonInstance(key));
        var away = IsDeploying ? list!.InCastleOverrideOrDefault(key) : null;
        var castle = away is null ? null : war.GetCastleDetails(away);
        var status = castle is null ? null : list!.IsOnTheWay(key) ? "WarPlatoonSendingToCastleFormat" : castle.PlayerOwned ? "WarPlatoonDefendCastleFormat" : "WarPlatoonAttackCastleFormat";
        return new(
            key, IsDeploying ? WarService.NumberOfPlatoonInstanceKey(key) + 1 : place + 1, IsDeploying, IsDeploying ? "" : war.GetUserOfPlatoon(key)?.Name ?? "", war.PresentPowerOf(key), team?.Remaining ?? 0,
            [.. (summary?.Mobs ?? []).Select(monsters.Get).OfType<Monster>()], status, castle?.NameKey ?? "UI/Nothing", away is not null, list!.Attack, IsDeploying && CanDeploy(key), ShowsMoves(war.GetCastleDetails(list.CastleId)), CanMove(key, -1), CanMove(key, 1));
    }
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
            GetUserObjectOrDefault<int>(userObjects, 0), GetUserStringOrDefault(userObjects, 1)!, GetUserObjectOrDefault<WarPlatoonListDetail.ActionType>(userObjects, 2), GetUserObjectOrDefault<bool>(userObjects, 3));
        ShowSide();
    }

    private void ShowSide() => notice.SetTableAndEntryFromPath(ViewModel.IsAttack ? "UI/WarPlatoonTopNoticeAttackersFormat" : "UI/WarPlatoonTopNoticeDefendersFormat");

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
