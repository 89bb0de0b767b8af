/*
 * Runs movements as tasks that advance once per frame. The public methods mostly supply a setter,
 * a function from progress to value and a life check, and end in the private generic AnimateAsync,
 * which waits out the delay, writes one value per frame and finishes with the exact end value.
 * Composite movements await or combine these tasks. Movements don't know of each other, so two
 * that drive the same property at once overwrite each other's values.
 */
using System.Numerics;
using Nightlore.Engine;
using EasingFunction = Nightlore.Engine.Maths.Easing.EasingFunction;

namespace Brindle;

/// <summary>
/// Movements that can be awaited. They run frame by frame in game time, and without a delay, the first value is set during the call.
/// A movement that is cancelled, or whose object is destroyed, ends without an exception.
/// </summary>
public static class Animations
{
    /// <summary>
    /// Lengthens fades and float animations that have no duration, so that their loop runs once:
    /// the start value is set, a frame passes, then the end value follows. The other overloads
    /// write just the end value when the time is 0.
    /// </summary>
    private const float ShortestFade = 0.001f;

    private static readonly Vector3 smallView = new(0.92f, 0.92f, 0);

    private static float FrameDelta => Host.Current.Time.Delta;

    public static async Task Delay(float delay, CancellationToken token = default)
    {
        // The step is added after the wait, so it is the new frame's delta. A delay of 0.05 at
        // 0.02 per frame waits three frames; a delay of 0 completes without waiting. Cancelling
        // returns normally, so the caller must check the token itself.
        for (var elapsed = 0f; elapsed < delay && !token.IsCancellationRequested; elapsed += FrameDelta)
            await Wait.NextFrame();
    }

    public static Task MoveVisualElementAsync(Transform transform, Vector3 from, Vector3 to, float time) =>
        AnimateAsync(x => transform.Position = x, t => Vector3.Lerp(from, to, t), to, time, isAlive: () => transform != null);

    /// <summary>
    /// Slows down towards the end when no easing is given, unlike the other overloads, which fall
    /// back to linear. Progress isn't clamped, so an easing that exceeds 1 carries the object past
    /// its goal.
    /// </summary>
    public static Task MoveVisualElementLocalAsync(Transform transform, Vector3 from, Vector3 to, float time, EasingFunction? easing = null) =>
        AnimateAsync(x => transform.LocalPosition = x, t => from + (to - from) * t, to, time,
            ease: easing ?? Maths.Easing.OutCubic, isAlive: () => transform != null);

    /// <summary>
    /// A null canvas counts as no longer alive, so the setter never runs for it; the delay is still
    /// waited out.
    /// </summary>
    public static Task FadeVisualElementAsync(
        CanvasGroup? canvas, float from, float to, float time, float delay = 0, CancellationToken token = default, EasingFunction? ease = null) =>
        AnimateAsync(x => canvas!.Alpha = x, t => from + (to - from) * t, to, Math.Max(time, ShortestFade), delay, ease, token, () => canvas != null);

    /// <summary>
    /// Has no life check, like the Vector2 and Color overloads: the callback is called until the
    /// time is over or the token is cancelled, so a caller whose object may vanish must cancel.
    /// </summary>
    public static Task AnimateAsync(
        Action<float> update, float from, float to, float time, float delay = 0, EasingFunction? ease = null, CancellationToken token = default) =>
        AnimateAsync(update, t => from + (to - from) * t, to, Math.Max(time, ShortestFade), delay, ease, token);

    public static Task AnimateAsync(
        Action<Vector2> update, Vector2 from, Vector2 to, float time, float delay = 0, EasingFunction? ease = null, CancellationToken token = default) =>
        AnimateAsync(update, t => from + (to - from) * t, to, time, delay, ease, token);

    public static Task AnimateAsync(
        Action<Color> update, Color from, Color to, float time, float delay = 0, EasingFunction? ease = null, CancellationToken token = default) =>
        AnimateAsync(update, t => new(Mix(from.R, to.R, t), Mix(from.G, to.G, t), Mix(from.B, to.B, t), Mix(from.A, to.A, t)), to, time, delay, ease, token);

    public static Task ScaleVisualElementAsync(RectTransform transform, Vector3 from, Vector3 to, float time, EasingFunction? ease = null) =>
        ScaleVisualElementAsync(transform, from, to, time, ease, default);

    public static Task ScaleVisualElementAsync(RectTransform transform, Vector3 from, Vector3 to, float time, EasingFunction? ease, CancellationToken token) =>
        AnimateAsync(x => transform.LocalScale = x, t => from + (to - from) * t, to, time, 0, ease, token, () => transform != null);

    public static Task AdjustSizeVisualElementAsync(RectTransform transform, Vector2 target, float time, CancellationToken token = default)
    {
        // Read once, before the first step. Reading the size inside the function would start each
        // frame from a size that the animation has already changed.
        var initial = transform.SizeDelta;
        return AnimateAsync(x => Resize(transform, x), t => initial + (target - initial) * t, target, time, token: token, isAlive: () => transform != null);
    }

    /// <summary>
    /// Both parts run at the same time with their own durations, and the task ends with the longer
    /// one. Each checks its own object, so losing one doesn't stop the other.
    /// </summary>
    public static Task FadeAndScaleVisualElementAsync(
        CanvasGroup canvas, RectTransform transform, float fadeFrom, float fadeTo, Vector3 scaleFrom, Vector3 scaleTo,
        float fadeTime, float scaleTime, EasingFunction? fadeEase = null, EasingFunction? scaleEase = null, CancellationToken token = default) =>
        Task.WhenAll(
            FadeVisualElementAsync(canvas, fadeFrom, fadeTo, fadeTime, 0, token, fadeEase),
            ScaleVisualElementAsync(transform, scaleFrom, scaleTo, scaleTime, scaleEase, token));

    /// <summary>Fades the old view out quickly, then the new one in while it grows to its full size.</summary>
    public static async Task FadeThroughTransition(
        CanvasGroup? rootCanvasGroupIn, RectTransform? viewIn, CanvasGroup? rootCanvasGroupOut, RectTransform? viewOut,
        Action? onOpenFinished = null, CancellationToken token = default)
    {
        _ = (viewOut, onOpenFinished);
        // The new view is hidden and shrunk before the first await; otherwise it could be seen at
        // full size while the old one fades out.
        if (rootCanvasGroupIn != null)
            rootCanvasGroupIn.Alpha = 0;
        if (viewIn != null)
            viewIn.LocalScale = smallView;
        // Awaited so that the views don't overlap: 0.09 s out, then 0.21 s in. If the token is
        // cancelled meanwhile, the second step writes nothing and the new view stays hidden.
        if (rootCanvasGroupOut != null)
            await FadeVisualElementAsync(rootCanvasGroupOut, 1, 0, 0.09f, 0, token, Maths.Easing.InCirc);
        if (rootCanvasGroupIn != null && viewIn != null)
            await FadeAndScaleVisualElementAsync(rootCanvasGroupIn, viewIn, 0, 1, smallView, Vector3.One, 0.21f,
                0.21f, Maths.Easing.OutCirc, Maths.Easing.OutCirc, token);
    }

    /// <param name="isAlive">Returns whether the animated object still exists.</param>
    private static async Task AnimateAsync<T>(
        Action<T> update, Func<float, T> at, T to, float time, float delay = 0, EasingFunction? ease = null,
        CancellationToken token = default, Func<bool>? isAlive = null)
    {
        await Delay(delay, token);
        ease ??= Maths.Easing.Linear;
        // The division below is reached only when time is positive. With a time of 0.1 and frames
        // of 0.04, progress is 0, 0.4 and 0.8, and the loop ends at 0.12.
        for (var elapsed = 0f; elapsed < time && GoesOn(); elapsed += FrameDelta)
        {
            update(at(ease(elapsed / time)));
            await Wait.NextFrame();
        }
        // The loop stops short of progress 1, so the end value is written separately. After a
        // cancellation the last value stays.
        if (GoesOn())
            update(to);

        // Asked again after each wait, because the object may be destroyed between frames. Without
        // a life check, the comparison of null with false is true and the movement goes on.
        bool GoesOn() => !token.IsCancellationRequested && isAlive?.Invoke() != false;
    }

    private static float Mix(float from, float to, float t) => from + (to - from) * t;

    private static void Resize(RectTransform transform, Vector2 size)
    {
        transform.SetSizeWithCurrentAnchors(0, size.X);
        transform.SetSizeWithCurrentAnchors(1, size.Y);
        // Comes after both axes are set, so that the rebuild sees the complete new size.
        transform.Host.Part<CanvasScheduler>().RebuildNow(transform);
    }
}
