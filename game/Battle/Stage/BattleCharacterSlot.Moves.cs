using System.Numerics;
using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>How the fighter moves.</summary>
public sealed partial class BattleCharacterSlot
{
    private const string CutInTemplate = "Spotlight_Cutin";
    private const float FurtherHitPace = 1.5f;
    private const float SecondsToStepIn = 0.2f;
    private const float SecondsBeforeFriend = 0.85f;

    /// <summary>The area across which an attack's picture slides.</summary>
    [Authored] private RectTransform? cutInTransform;

    public RectTransform? CutInTransform { get => cutInTransform; set => cutInTransform = value; }

    /// <summary>How long a fighter is away while it takes a hit for a friend.</summary>
    public static float StepInLength => 2 * SecondsToStepIn + SecondsBeforeFriend;

    private Tween? stepping;
    private Vector2 stepped;
    private BattleCharacterSlot? guarded;
    private FigurePlay? currentAnimation;
    private Action? onCurrentFinished;

    /// <summary>Plays the animation of a fighter who sleeps or waits.</summary>
    public void SetAnimationIdle()
    {
        if (skeleton == null)
            return;
        var name = Bmi?.Buffs.Exists(static x => x.Buff?.MakeSleep == true) == true ? "sleep" : "battleidle";
        if (skeleton.Current.Move?.Name == name)
            return;
        Interrupt();
        skeleton.Play(name, loops: true, mixSeconds: 0.15f);
    }

    public FigurePlay? PlayAnimation(string name, float battleSpeed, IAssetScope assetScope, Action? onFinished = null) =>
        PlayAnimation([name], null, battleSpeed, assetScope, onFinished);

    /// <summary>Plays moves one after another. The callback comes in any case, also when another move takes their place.</summary>
    /// <param name="cutInIndex">The move that goes on while a picture slides across the stage.</param>
    /// <returns>The last one in line.</returns>
    public FigurePlay? PlayAnimation(IReadOnlyList<string> names, int? cutInIndex, float battleSpeed, IAssetScope assetScope, Action? onFinished = null)
    {
        Interrupt();
        if (skeleton == null || names.Count == 0)
        {
            onFinished?.Invoke();
            return null;
        }
        var hasCutIn = cutInIndex is { } index && index < names.Count && cutInTransform != null;
        var last = Line(hasCutIn ? [.. names.Take(cutInIndex!.Value + 1)] : names, lastLoops: hasCutIn);
        Follow(last, onFinished, hasCutIn ? () => PlayCutInAsync(last, names, cutInIndex!.Value, battleSpeed, assetScope).Forget() : Finish);
        return last;
    }

    /// <param name="goesOn">A further hit of a volley: only the blow itself, and faster.</param>
    public void DoAttackMovement(BattleAnimation? animation, float battleSpeed, IAssetScope assetScope, Action? onFinished, bool goesOn = false)
    {
        ShowHidePassiveEffects(false);
        var chain = animation?.AnimationChain is { Count: > 0 } whole ? whole : ["attack1"];
        var cutInIndex = animation?.AnimationCutInIndex;
        if (goesOn && cutInIndex is { } index && index + 1 < chain.Count)
            (chain, cutInIndex) = (chain[(index + 1)..], null);

        // A fighter that leaves the row passes in front of the others.
        Transform.SetAsLastSibling();
        var play = PlayAnimation(chain, cutInIndex, battleSpeed, assetScope, () =>
        {
            ShowHidePassiveEffects(true);
            onFinished?.Invoke();
        });
        if (goesOn && play is not null)
            play.Speed = FurtherHitPace;
    }

    /// <summary>Stands before a friend, health and all, until a blow has landed there.</summary>
    public void StepIn(BattleCharacterSlot friend, Vector2 offset, float battleSpeed)
    {
        StepBack();
        guarded = friend;
        stepping = Tween.Value(SceneObject, 0, 1, SecondsToStepIn / battleSpeed, Step).Ease("OutCubic").Then(() =>
            stepping = Tween.Value(SceneObject, 1, 0, SecondsToStepIn / battleSpeed, Step).After(SecondsBeforeFriend / battleSpeed).Ease("InOutSine"));

        void Step(float part)
        {
            SceneObject.Rect.AnchoredPosition += part * offset - stepped;
            stepped = part * offset;
            // Two plates would lie on each other.
            friend.plate?.Alpha = 1 - part;
        }
    }

    /// <summary>Puts the guard back without a movement.</summary>
    public void StepBack()
    {
        stepping?.Cancel();
        SceneObject.Rect.AnchoredPosition -= stepped;
        stepped = default;
        guarded?.plate?.Alpha = 1;
        guarded = null;
    }

    private FigurePlay Line(IReadOnlyList<string> names, bool lastLoops)
    {
        var last = skeleton!.Play(names[0], lastLoops && names.Count == 1, mixSeconds: 0.08f);
        for (var i = 1; i < names.Count; i++)
        {
            var next = skeleton.Queue(names[i], lastLoops && i == names.Count - 1, mixSeconds: 0.08f);
            last = next.IsComplete ? last : next;
        }
        return last;
    }

    /// <summary>Tells that a move goes on, and once when it has reached its end.</summary>
    private void Follow(FigurePlay play, Action? onFinished, Action onEnd)
    {
        (currentAnimation, onCurrentFinished) = (play, onFinished);
        notifyAnimationStarted?.Invoke(play);
        if (play.IsComplete)
        {
            Finish();
            return;
        }
        play.Ended += HearEnd;

        void HearEnd()
        {
            play.Ended -= HearEnd;
            if (currentAnimation == play)
                onEnd();
        }
    }

    private void Finish()
    {
        Interrupt();
        SetAnimationIdle();
    }

    /// <summary>What was played is over for all who wait for it.</summary>
    private void Interrupt()
    {
        var (play, onFinished) = (currentAnimation, onCurrentFinished);
        (currentAnimation, onCurrentFinished) = (null, null);
        if (play is not null)
            notifyAnimationFinished?.Invoke(play);
        onFinished?.Invoke();
    }

    private async Task PlayCutInAsync(FigurePlay waiting, IReadOnlyList<string> names, int index, float battleSpeed, IAssetScope assetScope)
    {
        var order = placing;
        var template = await assetScope.LoadAssetAssetAsync<SceneObject>(CutInTemplate);
        var portrait = Bmi?.Mi?.ModelType is { } who ? await assetScope.LoadAssetAssetAsync<Sprite>($"FS{who}[Wide]") : null;
        if (this == null || order != placing || currentAnimation != waiting)
            return;
        var picture = template is null ? null : assetScope.InstantiatorBuild(template).SetParent(cutInTransform).Instantiate();
        if (picture?.GetComponent<BattleCutInController>() is not { } controller)
        {
            Log.Error($"There is no cut-in: the template {CutInTemplate} is missing or has no BattleCutInController.");
            GoOn();
            return;
        }
        controller.Show(portrait);
        var width = cutInTransform!.Rect.Width;
        picture.Rect.SizeDelta = picture.Rect.SizeDelta with { X = width };
        controller.Play(new(width, 0), Vector2.Zero, new(-width, 0), battleSpeed, GoOn);

        void GoOn()
        {
            if (this == null || currentAnimation != waiting || skeleton == null)
                return;
            var onFinished = onCurrentFinished;
            (currentAnimation, onCurrentFinished) = (null, null);
            notifyAnimationFinished?.Invoke(waiting);
            Follow(Line([.. names.Skip(index)], lastLoops: false), onFinished, Finish);
        }
    }
}
