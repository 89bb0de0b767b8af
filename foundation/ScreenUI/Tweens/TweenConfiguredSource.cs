using System.Threading.Tasks.Sources;
using Nightlore.Engine;

namespace Brindle;

/// <summary>The source of a task that is made from a tween. It is reused once its result is taken.</summary>
internal sealed class TweenConfiguredSource : IValueTaskSource
{
    private const int MostFree = 64;

    [ThreadStatic]
    private static Stack<TweenConfiguredSource>? free;

    private readonly Action stepped;
    private readonly Action ended;
    private ManualResetValueTaskSourceCore<bool> core;
    private Tween tween = null!;
    private TweenCancelBehaviour behaviour;
    private CancellationToken token;

    private TweenConfiguredSource() => (stepped, ended) = (FollowToken, End);

    private bool StopsAwait => behaviour is not (TweenCancelBehaviour.Cancel or TweenCancelBehaviour.CancelWithCompleteCallback);

    public static ValueTask Create(Tween tween, TweenCancelBehaviour behaviour, CancellationToken token)
    {
        var source = (free ??= new()).TryPop(out var used) ? used : new();
        (source.tween, source.behaviour, source.token) = (tween, behaviour, token);
        tween.Stepped += source.stepped;
        tween.Ended += source.ended;
        return new(source, source.core.Version);
    }

    public ValueTaskSourceStatus GetStatus(short version) => core.GetStatus(version);

    public void OnCompleted(Action<object?> continuation, object? state, short version, ValueTaskSourceOnCompletedFlags flags) =>
        core.OnCompleted(continuation, state, version, flags);

    public void GetResult(short version)
    {
        try
        {
            core.GetResult(version);
        }
        finally
        {
            core.Reset();
            (tween, token) = (null!, default);
            if (free!.Count < MostFree)
                free.Push(this);
        }
    }

    private void FollowToken()
    {
        if (!token.IsCancellationRequested)
            return;
        if (behaviour == TweenCancelBehaviour.StopAwait)
            End();
        else
            tween.Cancel(behaviour == TweenCancelBehaviour.CancelWithCompleteCallback);
    }

    private void End()
    {
        tween.Stepped -= stepped;
        tween.Ended -= ended;
        if (StopsAwait && token.IsCancellationRequested)
            core.SetException(new OperationCanceledException(token));
        else
            core.SetResult(true);
    }
}
