using System.Collections;
using System.Numerics;
using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

public sealed record BattleAbilityViewModel(Ability Ability, bool IsPhysical, bool IsMagical, int ModifiedTUCost);

/// <summary>
/// One ability of the fighter whose turn it is. A tap picks it, a long press explains it, and so does the mouse or the keys' ring that rests on it.
/// </summary>
public sealed class BattleAbility : ObservableComponent, IPointerEnter, IPointerDown, IPointerUp, IPointerExit,
    IPointerClick, ISelect, IDeselect, ISubmit, IKeyHandler, IAims
{
    private const float SecondsUntilDetails = 0.5f;
    private const float Lift = 10;
    private const float DetailsGap = 20;
    private const float DetailsMargin = 48;

    [Authored] private RectTransform abilityPortrait = null!;
    [Authored] private Image targetImage = null!;
    [Authored] private Sprite oneTarget = null!;
    [Authored] private Sprite severalTargets = null!;
    [Authored] private Sprite allTargets = null!;

    /// <summary>Left edges in line with the panel's; otherwise the right ones.</summary>
    [Authored] private bool alignDetailsToLeft;
    [Authored] private BattleSkillDetails? details;

    /// <summary>Where the player reads why the ability can't be used. The details stand above it then.</summary>
    [Authored] private RectTransform? reason;

    private IModelContainerProvider<Buff>? buffs;
    private Action<BattleAbility>? onPick;
    private Func<KeyInput, bool>? onAim;
    private Func<bool>? isAiming;
    private Action<BattleAbility?>? onConsider;
    private Vector2 portraitPosition;
    private Routine? detailsRoutine;
    private bool showedDetails;

    public BattleAbilityViewModel? AbilityViewModel { get; private set => SetProperty(ref field, value); }
    public bool IsUsable { get; private set => SetProperty(ref field, value); }
    public Ability Ability { get; private set; } = null!;
    public BattleMonsterInstance Bmi { get; private set; } = null!;
    public List<int>? RecommendedTargets { get; private set; }
    public bool IsAimedAtOneFoe { get; private set; }

    /// <summary>The player chooses its targets. Other abilities find their own and begin at once.</summary>
    public bool AsksForTarget { get; private set => SetProperty(ref field, value); }

    public bool IsAiming => isAiming?.Invoke() == true;

    /// <summary>Picked by Enter.</summary>
    public bool IsByKey { get; private set; }

    /// <summary>The player looks at it: by the mouse that rests there, or by keys.</summary>
    public bool IsConsidered { get; private set; }

    /// <summary>The key of the text that explains why the ability can't be used.</summary>
    public string? UnusableError { get; private set; }

    /// <param name="aim">Gets keys first: while the player chooses a target, they move among the fighters. Returns whether it used the key.</param>
    /// <param name="aims">Whether the keys point at a target now.</param>
    /// <param name="consider">Called with the ability that the player looks at, and with null when the player looks away.</param>
    public void Initialize(
        Action<BattleAbility> pick, Func<KeyInput, bool> aim, Func<bool> aims, Action<BattleAbility?> consider, IModelContainerProvider<Buff> buffCatalogue) =>
        (onPick, onAim, isAiming, onConsider, buffs) = (pick, aim, aims, consider, buffCatalogue);

    public void SetToAbility(
        Ability ability, BattleMonsterInstance monster, List<int>? recommended, string? unusableError, int tuCost, BattleTargeting? targeting)
    {
        (Ability, Bmi, RecommendedTargets, UnusableError) = (ability, monster, recommended, unusableError);
        AbilityViewModel = new(ability, ability.DamageType == DamageType.Physical, ability.DamageType == DamageType.Magical, tuCost);
        IsUsable = unusableError is null;
        AsksForTarget = targeting is { ShowTargeting: true };
        IsAimedAtOneFoe = AsksForTarget && targeting!.EnemyTargets == 1;
        var marker = MarkerFor(targeting);
        targetImage.Enabled = marker is not null;
        if (marker is var (picture, color))
            (targetImage.Sprite, targetImage.Color) = (picture, color);
        ResetPosition();
    }

    public void DoPick()
    {
        if (showedDetails)
            return;
        abilityPortrait.AnchoredPosition = portraitPosition + new Vector2(0, Lift);
        onPick?.Invoke(this);
    }

    public void ResetPosition() => abilityPortrait.AnchoredPosition = portraitPosition;

    public void ShowDetailsForAbility(BattleSkillDetails panel) => ShowDetails(panel, isHeld: true);

    public void CancelShowDetailsForAbility(BattleSkillDetails panel)
    {
        detailsRoutine?.Stop();
        panel.SceneObject.SetActive(false);
    }

    public void OnPointerDown(PointerEvent e)
    {
        if (details != null)
            ShowDetailsForAbility(details);
    }

    public void OnPointerUp(PointerEvent e) => EndDetails();

    public void OnPointerEnter(PointerEvent e) => LookAt(isExplained: true);

    public void OnPointerExit(PointerEvent e)
    {
        LookAway();
        // A press on a foe may pick it now.
        showedDetails = false;
    }

    public void OnSelect() => LookAt(isExplained: Host.Part<EventSystem>().ShowsFocus && !IsAiming);

    public void OnDeselect() => LookAway();

    public void OnPointerClick(PointerEvent e) => DoPick();

    public void OnSubmit()
    {
        EndDetails();
        showedDetails = false;
        IsByKey = true;
        DoPick();
        IsByKey = false;
    }

    public bool OnKey(KeyInput key)
    {
        var isAimed = onAim?.Invoke(key) == true;
        if (IsAiming)
            EndDetails();
        return isAimed;
    }

    protected override void OnAwake() => portraitPosition = abilityPortrait.AnchoredPosition;

    protected override void OnDisabled()
    {
        EndDetails();
        base.OnDisabled();
    }

    protected override void OnBindingDestroyed() => (onPick, onAim, isAiming, onConsider) = (null, null, null, null);

    private void LookAt(bool isExplained)
    {
        if (isExplained && details != null)
            ShowDetails(details, isHeld: false);
        Consider(true);
    }

    private void LookAway()
    {
        EndDetails();
        Consider(false);
    }

    private void Consider(bool isConsidered)
    {
        IsConsidered = isConsidered;
        onConsider?.Invoke(isConsidered ? this : null);
    }

    /// <param name="isHeld">Releasing the press after reading doesn't pick the ability.</param>
    private void ShowDetails(BattleSkillDetails panel, bool isHeld)
    {
        showedDetails = false;
        detailsRoutine?.Stop();
        detailsRoutine = StartRoutine(ShowLater(panel, isHeld));
    }

    private void EndDetails()
    {
        if (details != null)
            CancelShowDetailsForAbility(details);
    }

    private IEnumerator ShowLater(BattleSkillDetails panel, bool isHeld)
    {
        yield return Pause.Seconds(SecondsUntilDetails);
        showedDetails = isHeld;
        panel.SceneObject.SetActive(true);
        panel.UpdateToAbility(Ability, buffs!, AbilityViewModel?.ModifiedTUCost);
        Host.Part<CanvasScheduler>().RebuildNow(panel.SceneObject.Rect);
        var (own, shown, scale) = (SceneObject.Rect.Rect.Size, panel.SceneObject.Rect.Rect.Size, Transform.LossyScale);
        var aside = (shown.X - own.X) / 2 * (alignDetailsToLeft ? 1 : -1);
        var below = (IsUsable ? null : reason) ?? SceneObject.Rect;
        panel.Transform.Position = new(Transform.Position.X + scale.X * aside,
            below.TransformPoint(new(0, below.Rect.YMax, 0)).Y + scale.Y * (shown.Y / 2 + DetailsGap), 0);
        var (room, place) = (((RectTransform)panel.Transform.Parent!).Rect, panel.Transform.LocalPosition);
        // In a wide window it has a fixed place where it covers no fighter.
        if (Host.Part<GameScreen>().Beside >= shown.X + 2 * DetailsMargin)
        {
            panel.Transform.LocalPosition = place with { X = room.XMin - DetailsMargin - shown.X / 2, Y = room.YMin + DetailsMargin + shown.Y / 2 };
            yield break;
        }
        // With three abilities, the one in the middle has too little room at either side.
        var most = Math.Max(0, (room.Width - shown.X) / 2 - DetailsMargin);
        panel.Transform.LocalPosition = place with { X = Math.Clamp(place.X, room.Center.X - most, room.Center.X + most) };
    }

    /// <summary>None for abilities without targets.</summary>
    private (Sprite Picture, Color Color)? MarkerFor(BattleTargeting? targeting) => targeting switch
    {
        { TargetAllFriendly: true } => (allTargets, Color.White),
        { TargetAllEnemy: true } => (allTargets, SideColors.Foe),
        { TargetAll: true } => (allTargets, SideColors.Friend),
        { EnemyTargets: >= 1 } => (PictureFor(targeting.EnemyTargets), SideColors.Foe),
        { FriendlyTargets: >= 1 } => (PictureFor(targeting.FriendlyTargets), SideColors.Friend),
        _ => null,
    };

    private Sprite PictureFor(int targets) => targets == 1 ? oneTarget : severalTargets;
}
