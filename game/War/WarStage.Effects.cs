using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Plays an ability between two fighters, step by step: effects, hits, shaking and voices.</summary>
public sealed partial class WarStage
{
    private const float SlowestSpeed = 0.1f;
    private const float SecondsOfShake = 0.5f;
    private const float Shaken = 12;

    /// <summary>The part of the screen that shakes at a hit.</summary>
    [Authored] private RectTransform ground = null!;

    [Inject] private IModelContainerProvider<AbilityEffect> effects = null!;
    [Inject] private IModelContainerProvider<BattleAnimation> animations = null!;
    [Inject] private IModelContainerProvider<Monster> monsters = null!;
    [Inject] private IAudioManager audio = null!;
    [Inject] private ChibiService chibis = null!;

    [Flags]
    private enum Shows
    {
        Moves = 1,
        Effects = 2,
        Everything = 7,
    }

    private AbilityEffect? AttackOf(WarCharacterSkeletonController? fighter) =>
        fighter?.Who is { } who ? effects.Get($"Char{monsters.Get(who)?.SystemVoiceName}Attack") : null;

    /// <summary>Plays both attacks at the same moment; only the target is hit.</summary>
    /// <param name="target">Null when the castle had no defender.</param>
    private async Task PlayAsync(AbilityEffect? effect, WarCharacterSkeletonController? source, WarCharacterSkeletonController? target,
        Shows shows, Action? hit, float speed, CancellationToken cancel)
    {
        if (effect is null || source is null)
            return;
        speed = Math.Max(speed, SlowestSpeed);
        if (shows.HasFlag(Shows.Moves))
        {
            var moves = animations.Get("CharAttack1");
            source.Attack(moves, speed);
            target?.Attack(moves, speed);
        }
        for (var step = 0; ; step++)
        {
            var isActive = false;
            if (At(effect.Delays, step) is > 0 and var delay)
            {
                isActive = true;
                await Wait.Seconds(delay / speed, cancel);
            }
            if (At(effect.Templates, step) is { Length: > 0 } address && At(effect.EffectPosition, step) switch
            {
                AbilityEffectPosition.User => source,
                AbilityEffectPosition.Enemy => target,
                _ => null
            } is { } shown)
            {
                isActive = true;
                if (shows.HasFlag(Shows.Effects))
                    shown.ShowEffectAsync(address, speed, Scope, IsCovered ? null : audio).Forget();
            }
            if (At(effect.DoDamage, step))
            {
                isActive = true;
                Hurt(target, hit);
                if (shows == Shows.Everything)
                {
                    Shake();
                    if (!effect.NoHurtReaction)
                        Complain(target);
                }
            }
            if (At(effect.AddShake, step) > 0)
            {
                isActive = true;
                if (shows == Shows.Everything)
                    Shake();
            }
            if (At(effect.ShowHurtReaction, step))
            {
                isActive = true;
                Hurt(target, hit);
            }
            if (!isActive)
                return;
        }

        static T? At<T>(List<T>? steps, int index) => steps is not null && index < steps.Count ? steps[index] : default;
    }

    private static void Hurt(WarCharacterSkeletonController? target, Action? hit)
    {
        if (target is null)
            return;
        target.PlayHurt();
        hit?.Invoke();
    }

    private void Shake() => Tween.Value(SceneObject, 0, 1, SecondsOfShake,
        x => ground.AnchoredPosition = ground.AnchoredPosition with { X = MathF.Sin(x * 50) * Shaken * (1 - x) });

    private void Complain(WarCharacterSkeletonController? target)
    {
        if (!IsCovered && target?.Who is { } who && monsters.Get(who)?.SystemVoiceName is { Length: > 0 } voice)
            chibis.PlayRandomVoiceForTimingAsync(voice, ChibiVoiceTiming.BattleHurt, Scope, stopExistingVoices: false).Forget();
    }
}
