/*
 * Provides enumerators that a routine runner advances; each step adds the frame's delta, so they
 * keep time only when advanced once per frame. Tokens are polled at each step and end the routine
 * without an exception. What remains then differs: a cancelled fade keeps its current alpha, while
 * a cancelled tween jumps to its end.
 */
using System.Collections;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Animations and waits for code that runs as routines.</summary>
public static class RoutineAnimations
{
    private static float FrameDelta => Host.Current.Time.Delta;

    /// <summary>Sets the end value when the fade is over or its routine is stopped, but not when the token is cancelled.</summary>
    public static IEnumerator SimpleCanvasGroupFade(CanvasGroup? canvasGroup, float from, float to, float duration, RoutineCancellationToken token = default)
    {
        try
        {
            for (var elapsed = 0f; canvasGroup != null && !token.IsCancellationRequested; elapsed += FrameDelta)
            {
                // Leaves before the division, so a duration of 0 goes straight to the end value.
                if (elapsed >= duration)
                    break;
                canvasGroup.Alpha = from + (to - from) * elapsed / duration;
                yield return null;
            }
        }
        finally
        {
            // Runs on normal completion and also when a started enumerator is disposed. One that
            // was never advanced sets nothing.
            if (canvasGroup != null && !token.IsCancellationRequested)
                canvasGroup.Alpha = to;
        }
    }

    /// <summary>The last call may go a little beyond the end value.</summary>
    public static IEnumerator LinearTween(
        Action<float> action, float from, float to, float duration, Func<float, float>? ease = null, RoutineCancellationToken token = default)
    {
        // Cancelling moves the time to the duration plus one frame, so the next step makes the
        // last call. With a duration of 1 and a delta of 0.02, that call gets weight 1.02.
        for (var elapsed = 0f; ; elapsed = (token.IsCancellationRequested ? duration : elapsed) + FrameDelta)
        {
            // A duration of 0 gives weight 1, so the action is called once with the end value,
            // provided the easing maps 1 to 1.
            var weight = duration > 0 ? elapsed / duration : 1;
            action(from + (ease?.Invoke(weight) ?? weight) * (to - from));
            if (elapsed >= duration)
                yield break;
            yield return null;
        }
    }

    /// <summary>A wait that a routine yields; cancelling ends it.</summary>
    public sealed class WaitForSeconds(float seconds, RoutineCancellationToken token = default) : IEnumerator
    {
        private float elapsed;

        public object? Current => null;

        public bool MoveNext()
        {
            // Tested before the delta is added, so a wait of 0 seconds ends on the first step
            // without costing a frame.
            var isOver = elapsed >= seconds;
            elapsed += FrameDelta;
            return !isOver && !token.IsCancellationRequested;
        }

        public void Reset() => elapsed = 0;
    }

    public sealed class WaitUntil(Func<bool> predicate, RoutineCancellationToken token = default) : IEnumerator
    {
        public object? Current => null;

        /// <summary>
        /// The predicate is evaluated first, even after cancellation, so it must remain callable
        /// then.
        /// </summary>
        public bool MoveNext() => !predicate() && !token.IsCancellationRequested;

        public void Reset() { }
    }
}

public static class SpriteAnimationExtensions
{
    public static void SetAlpha(this SpriteRenderer spriteRenderer, float alpha) => spriteRenderer.Color = spriteRenderer.Color.WithAlpha(alpha);

    public static float GetAlpha(this SpriteRenderer spriteRenderer) => spriteRenderer.Color.A;
}
