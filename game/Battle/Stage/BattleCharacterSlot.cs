/*
 * Keeps one place on the stage in step with the fighter who stands there. InitializeSlot comes
 * first; AddMonsterToSlot then starts PlaceAsync, which shows the health at once, loads the
 * figure, sets it up through Stand and lets later arrivals slide in. UpdateSlot refreshes health,
 * buffs, spirit and pose, and RemoveMonsterInSlot slides the figure out before Clear empties the
 * place. Loading compares the number it was started with to placing, and gives up if the place has
 * been used anew, reset or destroyed meanwhile. Presses by the player go to the callbacks set by
 * InitTarget and InitInspect.
 */
using System.Collections;
using System.Numerics;
using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// SetTarget turns each value into the style of the ring around a possible target.
/// </summary>
public enum TargetType
{
    Selectable,
    Recommended,
    Chosen,
}

/// <summary>
/// One place on the stage of a battle: the fighter who stands there, with all that shows the fighter's condition.
/// All times are those of the speed 1.
/// </summary>
public sealed partial class BattleCharacterSlot : Component
{
    /// <summary>Units of the stage's canvas for one of the world.</summary>
    public const float Unit = 100;

    /// <summary>The direction in which fighters look: the other team is further up or down than aside.</summary>
    private const float AcrossTheField = 55;

    /// <summary>The buttons and the line of faces reach down so far, in units of the screen.</summary>
    private const float HeadOfScreen = 336;

    [Authored] private Transform skeletonParent = null!;
    [Authored] private Image healthBar = null!;
    [Authored] private Image elementIcon = null!;
    [Authored] private List<SceneObject> spiritIcons = [];
    [Authored] private Label? levelLabel;
    [Authored] private Label? healthLabel;
    /// <summary>
    /// Another slot changes this one's alpha, too: a guard who steps in before this fighter fades
    /// it out, and StepBack sets it to 1 again.
    /// </summary>
    [Authored] private CanvasGroup? plate;
    [Authored] private Panel target = null!;

    /// <summary>Shown above the fighter that Enter would choose.</summary>
    [Authored] private SceneObject? pointer;

    [Authored] private Transform aboveMonsterTransform = null!;
    [Authored] private Transform centerMonsterTransform = null!;
    [Authored] private BattleBuffIcon buffIconTemplate = null!;

    /// <summary>Marks who acts.</summary>
    [Authored] private SceneObject? turnIndicator;

    [Inject] private IModelContainerProvider<AbilityEffect> abilityEffects = null!;
    [Inject] private LocalizationService localization = null!;

    /// <summary>
    /// The first entry is the template; ShowBuffs adds copies when a fighter has more visible buffs
    /// than there are icons, and hides those left over.
    /// </summary>
    private readonly List<BattleBuffIcon> buffIcons = [];
    /// <summary>
    /// Set together with skeleton in Stand and dropped together in DestroyMonster. A figure without
    /// a SkeletonAnimation leaves skeleton null, so its users check for that.
    /// </summary>
    private SceneObject? monster;
    private SkeletonAnimation? skeleton;
    private Action<FigurePlay>? notifyAnimationStarted;
    private Action<FigurePlay>? notifyAnimationFinished;
    private Action<BattleCharacterSlot>? onTargetSelect;
    private bool meansWell;
    private Action<BattleCharacterSlot>? onInspect;
    private Func<BattleCharacterSlot, bool>? takesPress;
    private float speed = 1;
    /// <summary>
    /// False until a figure has been placed, and again after ResetSlot, so that the next fighter
    /// stands there without walking in.
    /// </summary>
    private bool firstAddDone;

    /// <summary>Grows with every placing: what was loaded for an earlier one is dropped.</summary>
    private int placing;

    /// <summary>The fighter in this place; null when it is empty.</summary>
    public BattleMonsterInstance? Bmi { get; private set; }

    public SceneObject? TurnIndicator => turnIndicator;
    public Transform CenterMonsterTransform => centerMonsterTransform;
    public bool SlotHasMonster => Bmi is not null;

    /// <summary>Both callbacks get every move that the fighter makes on request.</summary>
    public void InitializeSlot(Action<FigurePlay> onAnimationStarted, Action<FigurePlay> onAnimationFinished, IAssetScope assetScope)
    {
        // The callbacks are added to earlier ones, not put in their place: a second call with the
        // same ones would report every move twice.
        notifyAnimationStarted += onAnimationStarted;
        notifyAnimationFinished += onAnimationFinished;
        if (buffIcons.Count == 0)
            buffIcons.Add(buffIconTemplate);
        buffIconTemplate.Hide();
        InitializeNumbers();
    }

    /// <summary>
    /// An empty place matches null, as both ids are null then.
    /// </summary>
    public bool SlotIsMonster(BattleMonsterInstance? other) => Bmi?.Id == other?.Id;

    /// <summary>The first one stands here at once, later ones walk in.</summary>
    /// <param name="displayOverride">Who is shown in the monster's place.</param>
    public void AddMonsterToSlot(
        BattleMonsterInstance? newcomer, float battleSpeed, IAssetScope assetScope, bool isRightSlot, Action? onFinished, string? displayOverride = null) =>
        PlaceAsync(++placing, newcomer, battleSpeed, assetScope, isRightSlot, onFinished, displayOverride).Forget();

    /// <summary>Shows what has changed about the fighter.</summary>
    public void UpdateSlot(BattleMonsterInstance? now, IAssetScope assetScope)
    {
        // Only hides the place; Bmi and the figure stay until Clear or a new placing removes them.
        if (now is null)
        {
            SceneObject.SetActive(false);
            return;
        }
        Bmi = now;
        ShowHealth();
        ShowBuffs(now, assetScope);
        ShowSpirit(now.Spirit);
        // A dead fighter must stay in the pose in which PrepareDeath has stopped it, which the
        // idle move would replace.
        if (now.Hp >= 1)
            SetAnimationIdle();
    }

    public void ShowSpirit(int amount)
    {
        // With an amount of 2, the icons 0 and 1 are on and the rest off; an amount above the
        // number of icons just turns all of them on.
        for (var i = 0; i < spiritIcons.Count; i++)
            spiritIcons[i].SetActive(i < amount);
    }

    /// <summary>Walks out and fades.</summary>
    public void RemoveMonsterInSlot(bool isRightSlot, Action? onFinished, float battleSpeed)
    {
        if (Bmi is null || monster == null)
        {
            Clear();
            onFinished?.Invoke();
            return;
        }
        // Drops a figure that is still loading, which would otherwise appear while this one
        // leaves.
        placing++;
        var leaving = monster;
        // Played on the skeleton directly, so the callbacks for started and finished moves don't
        // hear of it.
        if (Bmi.Hp < 1)
            skeleton.Live()?.Play("fall", mixSeconds: 0.1f);
        Slide(leaving, isRightSlot, 0, 1, battleSpeed, () =>
        {
            // A new figure may have come during the slide, and Clear would take that one away. The
            // caller is told in either case.
            if (monster == leaving)
                Clear();
            onFinished?.Invoke();
        });
    }

    public void ResetSlot()
    {
        placing++;
        firstAddDone = false;
        Clear();
        foreach (var icon in buffIcons)
            icon.Hide();
    }

    /// <summary>Colours the whole figure.</summary>
    public void SetColor(Color color)
    {
        if (skeleton != null)
            skeleton.Color = color;
    }

    /// <summary>Sets the speed of the animations; 0 stops them.</summary>
    public void NotifySpeedChange(float battleSpeed)
    {
        speed = battleSpeed;
        if (skeleton != null)
            skeleton.Speed = battleSpeed;
    }

    /// <param name="isFriend">For abilities that help: the marker doesn't look like harm.</param>
    public void InitTarget(Action<BattleCharacterSlot>? onSelect, bool isFriend = false) => (onTargetSelect, meansWell) = (onSelect, isFriend);

    public void ShowTarget() => target.SceneObject.SetActive(true);

    public void HideTarget() => target.SceneObject.SetActive(false);

    public void ShowPointer(bool isShown) => pointer?.SetActive(isShown);

    /// <summary>
    /// Needs InitTarget first, which sets meansWell. A recommended target looks the same for help
    /// and for harm.
    /// </summary>
    public void SetTarget(TargetType type) => target.Style = type switch
    {
        TargetType.Recommended => "target-ring-recommended",
        TargetType.Chosen => meansWell ? "target-ring-friend-chosen" : "target-ring-chosen",
        _ => meansWell ? "target-ring-friend" : "target-ring",
    };

    /// <summary>Sets what is called when the player wants to know more about the fighter.</summary>
    /// <param name="byPress">Whether a short press counts, too, while no target is being chosen.</param>
    public void InitInspect(Action<BattleCharacterSlot> inspect, Func<BattleCharacterSlot, bool> byPress) => (onInspect, takesPress) = (inspect, byPress);

    [Wired]
    public void DoTarget()
    {
        // While a target is being chosen, a press only chooses; takesPress isn't even asked then.
        if (onTargetSelect is { } select)
            select(this);
        else if (takesPress?.Invoke(this) == true)
            DoInspect();
    }

    [Wired]
    public void DoInspect() => onInspect?.Invoke(this);

    protected override void OnDestroyed()
    {
        // Lets a load that is still under way find a changed number and stop, instead of working
        // on a destroyed place.
        placing++;
        (notifyAnimationStarted, notifyAnimationFinished) = (null, null);
    }

    private async Task PlaceAsync(
        int order, BattleMonsterInstance? newcomer, float battleSpeed, IAssetScope assetScope, bool isRightSlot, Action? onFinished, string? displayOverride)
    {
        try
        {
            if (newcomer is null)
            {
                Clear();
                SceneObject.SetActive(false);
                return;
            }
            SceneObject.SetActive(true);
            // Set before anything is loaded, so that SlotHasMonster and the health are right from
            // the start, even though the figure comes later.
            Bmi = newcomer;
            ShowHealth();
            ShowSpirit(newcomer.Spirit);
            // The old element must not stand beside the new fighter's health while the new picture
            // loads.
            elementIcon.SceneObject.SetActive(false);
            // An override changes only the figure; element, health and buffs remain those of the
            // newcomer.
            var template = await assetScope.LoadAssetAssetAsync<SceneObject>(ChibiService.GetBattleChibi(displayOverride ?? newcomer.Mi!.ModelType!));
            var element = newcomer.Mi!.Monster is { } model ? await assetScope.LoadAssetAssetAsync<Sprite>(model.ElementAddress) : null;
            // Both loads may take a while, so the check comes after the last of them and before
            // anything is shown. Leaving here still runs the finally block.
            if (order != placing || this == null)
                return;
            elementIcon.Sprite = element;
            elementIcon.SceneObject.SetActive(element is not null);
            // The old figure goes only now that the new one is loaded, so the place isn't bare in
            // between.
            DestroyMonster();
            if (template is null)
                Log.Error($"Nobody can be shown in {SceneObject.Path}: {newcomer.Mi.ModelType} has no figure.");
            else
                Stand(assetScope.InstantiatorBuild(template).SetParent(skeletonParent).Instantiate()!, battleSpeed, isRightSlot);
            // Has to follow Stand, because it starts the idle move on the new skeleton.
            UpdateSlot(newcomer, assetScope);
            if (!firstAddDone || monster == null)
            {
                firstAddDone = true;
                return;
            }
            // Turns the slide's callback into something to await, so that onFinished comes only
            // after the fighter has arrived.
            var finished = new TaskCompletionSource();
            Slide(monster, isRightSlot, 1, 0, battleSpeed, finished.SetResult);
            await finished.Task;
        }
        finally
        {
            // The callback comes in any case, whatever became of the fighter.
            onFinished?.Invoke();
        }
    }

    private void Stand(SceneObject figure, float battleSpeed, bool isRightSlot)
    {
        monster = figure;
        skeleton = figure.GetComponentInChildren<SkeletonAnimation>();
        NotifySpeedChange(battleSpeed);
        if (skeleton == null)
            return;
        skeleton.Player.Heading = isRightSlot ? AcrossTheField : -AcrossTheField;
        StartRoutine(PlaceAnchors(figure));
    }

    /// <summary>Only when the figure has been drawn does it have a height.</summary>
    private IEnumerator PlaceAnchors(SceneObject figure)
    {
        // The bounds are read only after two turns of the routine; the figure may have been
        // removed by then, hence the check below.
        yield return null;
        yield return null;
        if (figure == null || skeleton == null)
            yield break;
        var drawn = skeleton.DrawnBounds;
        // The bounds are in the skeleton's space, while the anchors are placed in that of the
        // slot.
        var (top, middle) = (ToSlot(new(0, drawn.YMax)).Y, ToSlot(drawn.Center).Y);
        // Half a unit above the head, but no higher than the ceiling: for a top of 180 and a
        // ceiling of 200, the buffs go to 200 and not to 230.
        aboveMonsterTransform.LocalPosition = aboveMonsterTransform.LocalPosition with { Y = Math.Min(top + 0.5f * Unit, FindCeiling()) };
        centerMonsterTransform.LocalPosition = centerMonsterTransform.LocalPosition with { Y = middle };
        PlaceNumbers(top);

        Vector3 ToSlot(Vector2 point) => Transform.InverseTransformPoint(skeleton.Transform.TransformPoint(new(point, 0)));
    }

    /// <summary>Finds how high buffs can be shown; above that they would be behind the line of faces.</summary>
    private float FindCeiling()
    {
        // Without a canvas in the world there is no limit, and the largest number lets the smaller
        // height in PlaceAnchors win.
        if (GetComponentInParent<Canvas>() is not { Mode: CanvasMode.World } field)
            return float.MaxValue;
        var area = field.SceneObject.Rect.Rect;
        // Turns a stretch of the screen into the same share of the field. On a screen 1680 high,
        // 336 is a fifth; a field 1000 high with its top at 500 then gives y = 300.
        var y = area.YMax - area.Height * HeadOfScreen / Host.Part<GameScreen>().Size.Y;
        return Transform.InverseTransformPoint(field.Transform.TransformPoint(new(0, y, 0))).Y - aboveMonsterTransform.SceneObject.Rect.Height;
    }

    /// <summary>Between the place and one unit outwards.</summary>
    private void Slide(SceneObject who, bool isRightSlot, float from, float to, float battleSpeed, Action onFinished)
    {
        // Each step counts from this resting place, so rounding doesn't add up and an end value of
        // 0 brings the figure exactly back.
        var (rest, outwards) = (who.Transform.LocalPosition, isRightSlot ? Unit : -Unit);
        // Held here because the field may belong to another figure before the slide is over.
        var figure = skeleton;
        Tween.Value(SceneObject, from, to, 1 / battleSpeed, away =>
        {
            if (who == null)
                return;
            // In a mirrored parent a positive X would lead inwards; the sign of the scale turns it
            // round. At half the way on the right side, the shift is 50, or -50 when mirrored.
            who.Transform.LocalPosition = rest with { X = rest.X + away * outwards * Math.Sign(skeletonParent.LossyScale.X) };
            if (figure != null)
                figure.Color = figure.Color with { A = 1 - away };
        }).Ended += onFinished;
    }

    private void ShowHealth()
    {
        if (Bmi is not { } fighter)
            return;
        // UpdateSlot may come while the bar still drains after a hit. A drain that leads to this
        // very health is left alone; otherwise the bar would jump to its end.
        if (drain is not { IsRunning: true } || drainsTo != fighter.Hp)
        {
            drain?.Cancel();
            ShowPoints(fighter.Hp);
        }
        if (levelLabel != null)
            levelLabel.Text = localization.GetLocalizedString("UI/LevelShort", null, Tables.CharLevel(fighter.Mi!.Xp, 0)) ?? "";
    }

    private void ShowPoints(float points)
    {
        shownPoints = points;
        // An empty place or a maximum of 0 gives an empty bar instead of a division by zero.
        healthBar.FillAmount = Bmi is { MaxHp: > 0 } fighter ? points / fighter.MaxHp : 0;
        // Fractions from a running drain are cut off, so 99.7 reads 99, and health below zero
        // reads 0.
        if (healthLabel != null)
            healthLabel.Text = Math.Max(0, (long)points).ToString("N0", System.Globalization.CultureInfo.InvariantCulture);
    }

    private void ShowBuffs(BattleMonsterInstance holder, IAssetScope assetScope)
    {
        var shown = 0;
        // The order matters: the loop names the effects that are still wanted, and only after it
        // may EndStalePassiveEffects run.
        StartPassiveEffects();
        foreach (var held in holder.Buffs)
        {
            if (held.Buff is not { } buff)
                continue;
            if (!string.IsNullOrEmpty(buff.BuffIcon) && !buff.HideIconInBattle && (string.IsNullOrEmpty(buff.ShowIconCondition) || held.ShowIconConditionMet))
            {
                if (shown == buffIcons.Count)
                    buffIcons.Add(ObjectCopier.Copy(buffIconTemplate.SceneObject, buffIconTemplate.Transform.Parent).GetComponent<BattleBuffIcon>()!);
                buffIcons[shown++].UpdateToIcon(buff.BuffIcon, buff.IsDebuff, assetScope);
            }
            // The dead keep no lasting effects; PrepareDeath has removed them, and they must not
            // come back with the next update.
            if (!string.IsNullOrEmpty(buff.PassiveEffect) && holder.Hp >= 1)
                KeepPassiveEffect(buff.PassiveEffect, assetScope);
        }
        EndStalePassiveEffects();
        for (; shown < buffIcons.Count; shown++)
            buffIcons[shown].Hide();
    }

    private void Clear()
    {
        // A drain that runs on would keep writing to the bar of a place that is empty or already
        // has someone else.
        drain?.Cancel();
        // Emptied before DestroyMonster, whose Interrupt calls whoever waits for a move: they
        // already find the place empty.
        Bmi = null;
        StopNotices();
        DestroyMonster();
        DestroyEffects();
    }

    private void DestroyMonster()
    {
        // Tells those who wait for a move while the figure still exists; once it is gone, no end
        // of the move could reach them.
        Interrupt();
        if (monster != null)
            monster.Destroy();
        (monster, skeleton) = (null, null);
    }
}
