using System.Numerics;

namespace Nightlore.Engine;

/// <summary>
/// Changes a value over time: by default linearly, once and without delay.
/// It ends when its object is destroyed. Code that awaits it continues however it ends.
/// </summary>
public sealed class Tween
{
    private readonly Host host;
    private readonly float duration;
    private readonly long bornIn;
    private Action? prepare;
    private Action<float> apply;
    private Maths.Easing.EasingFunction? ease;
    private AnimationCurve? curve;
    private TaskCompletionSource? waiter;
    private double elapsed;
    private float delay;
    private int repeats;
    private bool pingPong;
    private bool isUnscaled;

    private Tween(SceneObject? owner, float duration, Action? prepare, Action<float> apply)
    {
        host = owner is null ? Host.Current : owner.Host;
        (Owner, this.duration, this.prepare, this.apply) = (owner, duration, prepare, apply);
        bornIn = host.Time.Frame;
        host.Part<Tweens>().Add(this);
    }

    /// <summary>The tween ends when this object is destroyed. <see cref="CancelAll"/> finds it by this object.</summary>
    public SceneObject? Owner { get; }

    public bool IsRunning { get; private set; } = true;

    /// <summary>Called when the tween reaches its end, and by <see cref="Cancel"/> if requested.</summary>
    public Action? OnComplete { get; set; }

    /// <summary>Raised after each step, once per frame.</summary>
    public event Action? Stepped;

    /// <summary>Raised when the tween has reached its end, was cancelled, or has lost its object.</summary>
    public event Action? Ended;

    /// <summary>Completes when the tween has ended, for whatever reason.</summary>
    public Task WhenEnded => IsRunning ? (waiter ??= new()).Task : Task.CompletedTask;

    /// <summary>Calls a method in every frame with a value that moves from one number to the other.</summary>
    public static Tween Value(SceneObject? owner, float from, float to, float seconds, Action<float> apply) =>
        new(owner, seconds, null, t => apply(from + (to - from) * t));

    /// <summary>Only waits, by the same clock as all other tweens.</summary>
    public static Tween Delay(SceneObject? owner, float seconds, Action? onComplete = null) =>
        new(owner, seconds, null, static _ => { }) { OnComplete = onComplete };

    public static Tween MoveLocal(Transform target, Vector3 to, float seconds) =>
        Between(target.SceneObject, seconds, () => target.LocalPosition, to, Vector3.Lerp, x => target.LocalPosition = x);

    public static Tween MoveLocalX(Transform target, float to, float seconds) =>
        Between(target.SceneObject, seconds, () => target.LocalPosition.X, to, float.Lerp, x => target.LocalPosition = target.LocalPosition with { X = x });

    public static Tween MoveLocalY(Transform target, float to, float seconds) =>
        Between(target.SceneObject, seconds, () => target.LocalPosition.Y, to, float.Lerp, x => target.LocalPosition = target.LocalPosition with { Y = x });

    public static Tween MoveAnchored(RectTransform target, Vector2 to, float seconds) =>
        Between(target.SceneObject, seconds, () => target.AnchoredPosition, to, Vector2.Lerp, x => target.AnchoredPosition = x);

    public static Tween Scale(Transform target, Vector3 to, float seconds) =>
        Between(target.SceneObject, seconds, () => target.LocalScale, to, Vector3.Lerp, x => target.LocalScale = x);

    /// <summary>Turns an object in the plane by exactly these degrees, not by the shortest way.</summary>
    public static Tween Rotate(Transform target, float byDegrees, float seconds)
    {
        var from = Quaternion.Identity;
        return new(target.SceneObject, seconds, () => from = target.LocalRotation,
            t => target.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, byDegrees * t * MathF.PI / 180) * from);
    }

    public static Tween Alpha(CanvasGroup target, float to, float seconds) =>
        Between(target.SceneObject, seconds, () => target.Alpha, to, float.Lerp, x => target.Alpha = x);

    public static Tween Alpha(Drawable target, float to, float seconds) =>
        Between(target.SceneObject, seconds, () => target.Color.A, to, float.Lerp, x => target.Color = target.Color with { A = x });

    public static Tween Colour(Drawable target, Color to, float seconds) =>
        Between(target.SceneObject, seconds, () => target.Color, to, Color.Lerp, x => target.Color = x);

    /// <summary>Moves an object at an even speed along a smooth curve through all points, beginning at the first.</summary>
    public static Tween Along(Transform target, IReadOnlyList<Vector3> localPoints, float seconds)
    {
        var path = new TweenPath(localPoints);
        return new(target.SceneObject, seconds, null, t => target.LocalPosition = path.At(t));
    }

    public static void CancelAll(SceneObject owner, bool callOnComplete = false) => owner.Host.Part<Tweens>().CancelAll(owner, callOnComplete);

    public Tween After(float seconds)
    {
        delay = seconds;
        return this;
    }

    public Tween Ease(Maths.Easing.EasingFunction easing)
    {
        ease = easing;
        return this;
    }

    /// <exception cref="ArgumentException">Names the closest easing.</exception>
    public Tween Ease(string easing) => Ease(Maths.Easing.ParseEasingFunction(easing)
        ?? throw new ArgumentException($"No easing is called '{easing}'{NearMiss.Hint(easing, Maths.Easing.Names)}"));

    /// <summary>A curve whose time runs from 0 to 1.</summary>
    public Tween Ease(AnimationCurve easing)
    {
        curve = easing;
        return this;
    }

    /// <param name="times">The number of runs after the first one; below 0, the tween never ends.</param>
    public Tween Repeat(int times = -1)
    {
        repeats = times;
        return this;
    }

    /// <summary>Repeats the tween, and plays every second run backwards.</summary>
    public Tween PingPong(int times = -1)
    {
        pingPong = true;
        return Repeat(times);
    }

    /// <summary>Makes the tween run even while game time is stopped.</summary>
    public Tween Unscaled()
    {
        isUnscaled = true;
        return this;
    }

    public Tween Then(Action onComplete)
    {
        OnComplete += onComplete;
        return this;
    }

    /// <summary>Ends the tween and leaves everything as it is now.</summary>
    public void Cancel(bool callOnComplete = false)
    {
        if (!IsRunning)
            return;
        End(callOnComplete);
    }

    internal void Run()
    {
        if (!IsRunning)
            return;
        if (Owner is { IsDestroyed: true })
        {
            End(callOnComplete: false);
            return;
        }

        if (Owner?.StandsStill == true)
            return;
        try
        {
            Advance();
            Stepped?.Invoke();
        }
        catch (Exception e)
        {
            Log.Exception(e, $"A tween of {Owner?.Path ?? "nobody"}");
            End(callOnComplete: false);
        }
    }

    private void Advance()
    {
        if (host.Time.Frame != bornIn)
            elapsed += isUnscaled ? host.Time.UnscaledDelta : host.Time.Delta;
        var moved = elapsed - delay;
        if (moved < 0)
            return;

        prepare?.Invoke();
        prepare = null;

        var runs = duration > 0 ? moved / duration : repeats < 0 ? 0 : repeats + 1;
        var isOver = repeats >= 0 && runs > repeats + 1 - 1e-6;
        var run = isOver ? repeats : (int)Math.Min(Math.Floor(runs), int.MaxValue);
        var t = isOver ? 1 : (float)(runs - run);
        if (pingPong && run % 2 == 1)
            t = 1 - t;
        apply(curve?.Evaluate(t) ?? ease?.Invoke(t) ?? t);
        if (isOver && IsRunning)
            End(callOnComplete: true);
    }

    internal void End(bool callOnComplete)
    {
        IsRunning = false;
        apply = static _ => { };
        if (callOnComplete)
            OnComplete.Tell("the end of a tween");
        Ended.Tell("the end of a tween");
        waiter?.TrySetResult();
    }

    private static Tween Between<T>(SceneObject owner, float seconds, Func<T> read, T to, Func<T, T, float, T> mix, Action<T> write)
    {
        var from = to;
        return new(owner, seconds, () => from = read(), t => write(t == 1 ? to : mix(from, to, t)));
    }
}
