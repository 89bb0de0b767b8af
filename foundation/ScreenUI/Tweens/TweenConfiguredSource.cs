using System.Threading.Tasks.Sources;
using Nightlore.Engine;

namespace Brindle;

/// <summary>What stands behind a task that is made of a tween. Used again once its result is taken.</summary>
internal sealed class TweenConfiguredSource : IValueTaskSource
{
    private const int MostFree = 64;

    [ThreadStatic]
    private static Stack<TweenConfiguredSource>? free;

    private readonly Action step;
    private readonly Action ended;
    private ManualResetValueTaskSourceCore<bool> core;
    private Tween tween = null!;
    private Action savedStep = null!;
    private TweenCancelBehaviour behaviour;
    private CancellationToken token;
    private bool isDone;

    private TweenConfiguredSource() => (step, ended) = (Step, End);

    private bool StopsAwait => behaviour is not (TweenCancelBehaviour.Cancel or TweenCancelBehaviour.CancelWithCompleteCallback);

    public static ValueTask Create(Tween tween, TweenCancelBehaviour behaviour, CancellationToken token)
    {
        var source = (free ??= new()).TryPop(out var used) ? used : new();
        (source.tween, source.behaviour, source.token, source.isDone) = (tween, behaviour, token, false);
        source.savedStep = tween.Step;
        tween.Step = source.step;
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
            (tween, savedStep, token) = (null!, null!, default);
            if (free!.Count < MostFree)
                free.Push(this);
        }
    }

    private void Step()
    {
        var running = tween;
        savedStep();
        if (!ReferenceEquals(running, tween) || isDone || !token.IsCancellationRequested)
            return;
        if (behaviour == TweenCancelBehaviour.StopAwait)
            End();
        else
            tween.Cancel(behaviour == TweenCancelBehaviour.CancelWithCompleteCallback);
    }

    /// <summary>The tween gets its own step back before anybody goes on.</summary>
    private void End()
    {
        if (isDone)
            return;
        isDone = true;
        tween.Ended -= ended;
        if (tween.Step == step)
            tween.Step = savedStep;
        if (StopsAwait && token.IsCancellationRequested)
            core.SetException(new OperationCanceledException(token));
        else
            core.SetResult(true);
    }
}
