using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One side of a castle: the team in front, and how many wait behind it.</summary>
public sealed record WarSide(string House, string Icon, string Player, long Power, int Kills, List<Monster> Team, int Waiting)
{
    public bool HasTeam => Team.Count > 0;
    public string IconAddress => $"GuildIcon_{Icon}";
}

/// <summary>A castle from nearby: who holds it, who wants it, what happened tonight, and what the player may do.</summary>
public sealed partial class WarCastleDetailsViewModel(IPopupFactory popups, IModelContainerProvider<Monster> monsters) : VisualViewModelBase
{
    private WarViewModel war = null!;

    [ObservableProperty] private WarCastleDetails? castleDetails;
    [ObservableProperty] private WarSide? attacker;
    [ObservableProperty] private WarSide? defender;

    [ObservableProperty] private bool isAttacked;
    [ObservableProperty] private bool isHeld;

    /// <summary>Of all power in front, the part that attacks.</summary>
    [ObservableProperty] private float balance;
    [ObservableProperty] private List<WarLogLine> log = [];
    [ObservableProperty] private bool isQuiet;
    [ObservableProperty, NotifyCanExecuteChangedFor(nameof(DeclareCommand))] private bool canDeclare;
    [ObservableProperty] private bool canSend;
    [ObservableProperty] private bool hasReplays;

    /// <summary>What holds the player back, or what comes next; a text of "UI".</summary>
    [ObservableProperty] private string hintKey = "WarHintFree";

    public void Initialize(WarViewModel shown, string castle)
    {
        (war, CastleDetails) = (shown, shown.GetCastleDetails(castle));
        Refresh();
    }

    public override void OnEntered()
    {
        war.CurrentWarStateChangedCallback -= Refresh;
        war.CurrentWarStateChangedCallback += Refresh;
    }

    public override void OnExited() => war.CurrentWarStateChangedCallback -= Refresh;

    [RelayCommand]
    private void ShowAttackers() => war.ShowPlatoonsAsync(CastleDetails!.Id, WarPlatoonListDetail.ActionType.Reorder, attack: true).Forget();

    [RelayCommand]
    private void ShowDefenders() => war.ShowPlatoonsAsync(CastleDetails!.Id, WarPlatoonListDetail.ActionType.Reorder, attack: false).Forget();

    [RelayCommand]
    private void Send() => war.ShowPlayerDeploymentsForCastleAsync(CastleDetails!.Id).Forget();

    [RelayCommand(CanExecute = nameof(CanDeclare))]
    private Task Declare() => war.DeclareOnCastleAsync(CastleDetails!.Id);

    [RelayCommand]
    private async Task ShowRewards()
    {
        if (await war.RewardForAsync(CastleDetails!.Id) is { } reward)
            RewardsCheckView.Show(popups, reward, "UI/WarRewardMessage", []);
    }

    private void Refresh()
    {
        if (CastleDetails is not { Instance: not null } castle || war.CachedClient is null)
            return;
        Attacker = SideOf(castle.BeingAttackedBy, castle.AttackingPlatoons);
        Defender = SideOf(castle.Owner, castle.DefendingPlatoons);
        (IsAttacked, IsHeld) = (Attacker is not null, Defender is not null);
        var (attack, defence) = (Attacker?.Power ?? 0, Defender?.Power ?? 0);
        Balance = attack + defence == 0 ? 0.5f : attack / (float)(attack + defence);
        Log = [.. (castle.Log ?? []).Select(x => WarLogLine.Of(x, war))];
        IsQuiet = Log.Count == 0;
        CanDeclare = castle.CanDeclare;
        CanSend = castle.CanAttack || castle.CanDefend;
        HasReplays = castle.NumReplays > 0;
        HintKey = Hint(castle);
    }

    private WarSide? SideOf(string? gid, List<string>? teams)
    {
        if (war.GetGuildDetails(gid) is not { } guild)
            return null;
        var first = teams?.FirstOrDefault();
        var summary = war.GetPlatoonClientSummary(first);
        return new(
            war.GetGuildName(gid, includeServer: true) ?? guild.Name, guild.Icon, war.GetUserOfPlatoon(first)?.Name ?? "", summary?.TotalPower ?? 0, war.GetPlatoonInstance(first)?.Kills ?? 0,
            [.. (summary?.Mobs ?? []).Select(monsters.Get).OfType<Monster>()], Math.Max(0, (teams?.Count ?? 0) - 1));
    }

    private string Hint(WarCastleDetails castle)
    {
        if (castle.CanDeclare)
            return "WarHintDeclare";
        if (war.WarDetails.HasLocalDeclare(castle.Id))
            return "WarHintDeclared";
        if (castle.PlayerOwned)
            return castle.IsAttacked ? "WarHintDefend" : "WarHintOurs";
        if (castle.PlayerAttacks)
            return castle.HasProtectionTime ? "WarHintProtected" : castle.CanAttack ? "WarHintAttack" : "WarHintTonight";
        if (castle.IsAttacked)
            return "WarHintTaken";
        if (war.WarDetails.State != WarPhase.DeclarePhase)
            return "WarHintTooLate";
        if (war.WarDetails.PlayerAttacksRemaining == 0)
            return "WarHintNoneLeft";
        return castle.Points > war.WarDetails.PlayerPoints + 1 ? "WarHintTooBig" : "WarHintTooFar";
    }
}

/// <remarks>User objects: the war's view model, and the castle's name.</remarks>
public sealed class WarCastleDetailsView : UICanvasComponentView<WarCastleDetailsViewModel>
{
    [Authored] private WarKeep keep = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.Initialize(GetUserObjectOrDefault<WarViewModel>(userObjects, 0)!, GetUserStringOrDefault(userObjects, 1)!);
        ViewModel.PropertyChanged += (_, _) => ShowKeep();
        ShowKeep();
    }

    private void ShowKeep() => keep.Show(ViewModel.CastleDetails);
}

/// <summary>A castle as large as a screen lets it be.</summary>
public sealed class WarKeep : Component
{
    [Authored] private List<Sprite> walls = [];
    [Authored] private List<Sprite> roofs = [];
    [Authored] private Image wall = null!;
    [Authored] private Image roof = null!;
    [Authored] private Image flag = null!;

    /// <summary>From the middle of the picture to the highest roof, by points.</summary>
    [Authored] private List<System.Numerics.Vector2> peaks = [];

    public void Show(WarCastleDetails? castle)
    {
        var size = Math.Clamp(castle?.Points ?? 1, 1, 3) - 1;
        (wall.Sprite, roof.Sprite) = (walls[size], roofs[size]);
        roof.Color = flag.Color = WarMapNode.ColourOf(castle, Host);
        ((RectTransform)flag.Transform).AnchoredPosition = peaks[size];
        flag.SceneObject.SetActive(castle is { Vacant: false });
    }
}
