using System.Collections;
using System.Numerics;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>How the camera trembles when a hit lands.</summary>
public sealed class BattleCameraShakeSettings
{
    /// <summary>In units of the world.</summary>
    [Authored] public Vector2 shakeStrength;

    /// <summary>In seconds, at the speed 1.</summary>
    [Authored] public float shakeDuration;

    /// <summary>The way there and back, over a time from 0 to 1.</summary>
    [Authored] public AnimationCurve? tweenCurve;
}

/// <summary>Moves the camera of a battle: at most one shake, one pan and one zoom at a time. Each ends exactly where it began.</summary>
public sealed class BattleCameraController : Component
{
    private const float ShakeSeconds = 0.2f;

    private Camera camera = null!;
    private Tween? shake;
    private Routine? pan;
    private Routine? zoom;

    /// <summary>Where the camera would be if it didn't tremble.</summary>
    private Vector3 still;
    private Vector2 shaken;

    public bool IsMoving => shake is { IsRunning: true } || pan is { IsRunning: true } || zoom is { IsRunning: true };

    public void DoShake(BattleCameraShakeSettings settings, float battleSpeed)
    {
        if (shake is { IsRunning: true })
            return;
        var times = (int)(settings.shakeDuration / battleSpeed / (ShakeSeconds / battleSpeed));
        if (times < 1)
            return;
        StandStill();
        shake = Tween.Value(SceneObject, 0, 1, ShakeSeconds / battleSpeed, t => Shake(settings.shakeStrength * t))
            .Repeat(times - 1).Then(() => Shake(Vector2.Zero));
        if (settings.tweenCurve is { } curve)
            shake.Ease(curve);
    }

    /// <param name="background">Its bounds keep the view inside.</param>
    public void DoPan(AnimationConfig config, Vector2 target, IBattleBackground background, float battleSpeed, Rect bounds = default)
    {
        if (pan is not { IsRunning: true })
            pan = StartRoutine(Pan(config, target, background, battleSpeed));
    }

    public void DoZoom(AnimationConfig config, float battleSpeed)
    {
        if (zoom is not { IsRunning: true })
            zoom = StartRoutine(Zoom(config, battleSpeed));
    }

    protected override void OnCreated() => camera = GetComponent<Camera>()!;

    private IEnumerator Pan(AnimationConfig config, Vector2 target, IBattleBackground background, float speed)
    {
        StandStill();
        var start = new Vector2(still.X, still.Y);
        yield return Pause.Seconds(config.DelayBeforePan / speed);
        for (var (t, seconds) = (0f, config.ToTargetPanDuration / speed); t < seconds;)
        {
            t += SceneObject.Delta;
            PutAt(Inside(Vector2.Lerp(start, target, Math.Clamp(t / seconds, 0, 1)), background), background);
            yield return null;
        }
        var end = Inside(target, background);
        PutAt(end, background);
        yield return Pause.Seconds(config.AtTargetDelayTime / speed);
        for (var (t, seconds) = (0f, config.FromTargetPanDuration / speed); t < seconds;)
        {
            t += SceneObject.Delta;
            PutAt(Inside(Vector2.Lerp(end, start, Math.Clamp(t / seconds, 0, 1)), background), background);
            yield return null;
        }
        PutAt(start, background);
    }

    private IEnumerator Zoom(AnimationConfig config, float speed)
    {
        var start = camera.OrthographicSize;
        var target = start / config.AmountToZoom;
        yield return Pause.Seconds(config.DelayBeforeZoom / speed);
        yield return Resize(start, target, config.ZoomInDuration / speed);
        yield return Pause.Seconds(config.TimeZoomedIn / speed);
        yield return Resize(target, start, config.ZoomOutDuration / speed);
    }

    private IEnumerator Resize(float from, float to, float seconds)
    {
        for (var t = 0f; t < seconds;)
        {
            t += SceneObject.Delta;
            camera.OrthographicSize = float.Lerp(from, to, Math.Clamp(t / seconds, 0, 1));
            yield return null;
        }
        camera.OrthographicSize = to;
    }

    /// <summary>Others may have moved the camera since it last did something.</summary>
    private void StandStill()
    {
        if (shaken == Vector2.Zero)
            still = Transform.Position;
    }

    private void PutAt(Vector2 place, IBattleBackground background)
    {
        still = still with { X = place.X, Y = place.Y };
        Shake(shaken);
        (background as ParallaxBackground)?.UpdateParallaxPosition();
    }

    private void Shake(Vector2 by)
    {
        shaken = by;
        Transform.Position = still + new Vector3(by, 0);
    }

    /// <summary>
    /// The lower limits count where the backdrop is smaller than the view. What a wide window shows beside the screen is no part of it:
    /// there the place just goes on.
    /// </summary>
    private Vector2 Inside(Vector2 place, IBattleBackground background)
    {
        var bounds = background.GetBattleCameraBounds();
        var half = new Vector2(camera.OrthographicSize * camera.Aspect / camera.Viewport.Width, camera.OrthographicSize);
        return Vector2.Max(bounds.Min + half, Vector2.Min(bounds.Max - half, place));
    }
}
