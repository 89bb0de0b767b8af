using System.Runtime.CompilerServices;
using Nightlore.Engine;

namespace Brindle;

/// <summary>What happens to a tween, and to the code that awaits it, when the token is cancelled.</summary>
public enum TweenCancelBehaviour
{
    /// <summary>The tween stops where it is, and the await ends normally.</summary>
    Cancel = 0,
    CancelWithCompleteCallback = 1,

    /// <summary>The tween runs on; the await ends as cancelled.</summary>
    StopAwait = 2,
    CancelAndStopAwait = 3,

    /// <summary>Acts like <see cref="CancelAndStopAwait"/>, but calls the completion callback if the token was cancelled before the await.</summary>
    CancelWithCompleteCallbackAndStopAwait = 4,
}

/// <summary>Awaits tweens. Every await ends with its tween, whether that finishes, is cancelled, or loses its object.</summary>
public static class TweenAsyncExtensions
{
    public static TweenAwaiter GetAwaiter(this Tween tween) => new(tween);

    public static ValueTask WithCancellation(this Tween tween, CancellationToken token) => tween.ToFrameTask(TweenCancelBehaviour.Cancel, token);

    public static ValueTask AwaitForComplete(
        this Tween tween, TweenCancelBehaviour tweenCancelBehaviour = TweenCancelBehaviour.Cancel, CancellationToken token = default) =>
        tween.ToFrameTask(tweenCancelBehaviour, token);

    /// <summary>If the token is already cancelled, its effect on the tween is immediate, and the task is cancelled whatever the behaviour.</summary>
    public static ValueTask ToFrameTask(
        this Tween tween, TweenCancelBehaviour tweenCancelBehaviour = TweenCancelBehaviour.Cancel, CancellationToken token = default)
    {
        if (!tween.IsRunning)
            return ValueTask.CompletedTask;
        if (!token.IsCancellationRequested)
            return TweenConfiguredSource.Create(tween, tweenCancelBehaviour, token);

        if (tweenCancelBehaviour != TweenCancelBehaviour.StopAwait)
            tween.Cancel(
                tweenCancelBehaviour is TweenCancelBehaviour.CancelWithCompleteCallback or TweenCancelBehaviour.CancelWithCompleteCallbackAndStopAwait);
        return ValueTask.FromCanceled(token);
    }

    public readonly struct TweenAwaiter(Tween tween) : ICriticalNotifyCompletion
    {
        public bool IsCompleted => !tween.IsRunning;

        public TweenAwaiter GetAwaiter() => this;

        public void GetResult() { }

        public void OnCompleted(Action continuation) => UnsafeOnCompleted(continuation);

        public void UnsafeOnCompleted(Action continuation) => tween.Ended += continuation;
    }
}
