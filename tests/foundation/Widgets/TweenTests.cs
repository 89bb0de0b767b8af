using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Widgets;

public sealed class TweenTests : IDisposable
{
    private readonly Host host = new();
    private readonly List<string> told = [];
    private readonly CancellationTokenSource cancel = new();

    public void Dispose() => host.Dispose();

    private async Task Await(Tween tween, TweenCancelBehaviour behaviour)
    {
        try
        {
            await tween.ToFrameTask(behaviour, cancel.Token);
            told.Add("went on");
        }
        catch (OperationCanceledException)
        {
            told.Add("gave up");
        }
    }

    [Theory]
    [InlineData(TweenCancelBehaviour.Cancel, "went on", "gave up")]
    [InlineData(TweenCancelBehaviour.CancelWithCompleteCallback, "complete, went on", "complete, gave up")]
    [InlineData(TweenCancelBehaviour.StopAwait, "gave up, complete", "gave up, complete")]
    [InlineData(TweenCancelBehaviour.CancelAndStopAwait, "gave up", "gave up")]
    [InlineData(TweenCancelBehaviour.CancelWithCompleteCallbackAndStopAwait, "gave up", "complete, gave up")]
    public void A_cancelled_token_acts_on_the_tween_and_on_who_awaits_it(TweenCancelBehaviour behaviour, string onTheWay, string before)
    {
        foreach (var expected in new[] { onTheWay, before })
        {
            var tween = Tween.Delay(null, 1).Then(() => told.Add("complete"));
            Await(tween, behaviour).Forget();
            host.Run(0.5);
            cancel.Cancel();
            host.Run(1);
            Assert.Equal(expected, string.Join(", ", told));
            told.Clear();
        }
    }

    [Fact]
    public void One_who_gives_up_leaves_the_others_waiting_for_the_same_tween()
    {
        var tween = Tween.Delay(null, 1);
        Await(tween, TweenCancelBehaviour.StopAwait).Forget();
        async Task Stay()
        {
            await tween.ToFrameTask();
            told.Add("went on");
        }
        Stay().Forget();
        host.Run(0.2);
        cancel.Cancel();
        host.Run(0.5);
        Assert.Equal(["gave up"], told);
        host.Run(0.5);
        Assert.Equal(["gave up", "went on"], told);
    }

    [Fact]
    public void Every_wait_ends_and_leaves_the_tween_its_own_callback()
    {
        async Task Wait(Tween tween, string name)
        {
            await tween;
            told.Add(name);
        }
        var owner = new SceneObject("Owner");
        Wait(Tween.Value(owner, 0, 1, 9, _ => { }), "object gone").Forget();
        var cancelled = Tween.Delay(null, 9);
        Wait(cancelled, "cancelled").Forget();
        Await(Tween.Value(owner, 0, 1, 9, _ => { }), TweenCancelBehaviour.Cancel).Forget();
        Wait(Tween.Delay(null, 0.1f).Then(() => told.Add("own callback")), "over").Forget();
        host.Run(0.2);
        Assert.Equal(["own callback", "over"], told);

        cancelled.Cancel();
        owner.DestroyNow();
        host.Run(0.1);
        Assert.Equal(["went on", "object gone", "cancelled"], told.Skip(2).OrderDescending());
        Assert.True(Tween.Delay(null, 0) is { IsRunning: true } fresh && !fresh.ToFrameTask().IsCompleted);
    }
}
