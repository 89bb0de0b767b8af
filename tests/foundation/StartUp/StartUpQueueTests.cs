/*
 * Checks the order in which StartUpQueue starts initializers, how it reports failures and
 * progress, and how it ends on cancellation or a circular wait. The nested Step classes declare by
 * attribute what they wait for and finish when a case completes their Done source. Starts and the
 * queue's own log lines go into the one list told, so their order can be compared; the host has to
 * step for the queue to go on after a Done.
 */
using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.StartUp;

public sealed class StartUpQueueTests : IDisposable
{
    private readonly Host host = new();
    private readonly List<string> told = [];

    public void Dispose() => host.Dispose();

    private interface IMap;

    private abstract class Step(List<string> told) : IGameEntryPointInitializerAsync
    {
        public TaskCompletionSource Done { get; } = new();

        public virtual Task? InitializeOnEntryAsync(CancellationToken cancel)
        {
            // GetType gives the derived class, so the entry reads Map or Lamps and not Step.
            told.Add(GetType().Name);
            return Done.Task;
        }
    }

    private sealed class Map(List<string> told) : Step(told), IMap;

    /// <summary>
    /// The wait names an interface, which Map fulfils by implementing it.
    /// </summary>
    [GameEntryPointInitializeAfter(typeof(IMap))]
    private sealed class Lamps(List<string> told) : Step(told);

    [GameEntryPointInitializeAfter(typeof(Map)), GameEntryPointInitializeAfter(typeof(Lamps))]
    private sealed class Walk(List<string> told) : Step(told);

    /// <summary>
    /// No initializer in the queue is a string, so this wait holds nothing up.
    /// </summary>
    [GameEntryPointInitializeAfter(typeof(string))]
    private sealed class Free(List<string> told) : Step(told)
    {
        public override Task? InitializeOnEntryAsync(CancellationToken cancel)
        {
            base.InitializeOnEntryAsync(cancel);
            // A null task counts as finished at once.
            return null;
        }
    }

    [GameEntryPointInitializeAfter(typeof(Tail))]
    private sealed class Head(List<string> told) : Step(told);

    [GameEntryPointInitializeAfter(typeof(Head))]
    private sealed class Tail(List<string> told) : Step(told);

    private sealed class Hasty(List<string> told) : Step(told)
    {
        public override Task? InitializeOnEntryAsync(CancellationToken cancel) => throw new InvalidOperationException("fell over");
    }

    private StartUpQueue NewQueue() => new((_, line) => told.Add(line));

    [Fact]
    public void Each_starts_when_what_it_waits_for_has_finished_and_a_failure_fails_the_start_alone()
    {
        var (map, lamps, walk) = (new Map(told), new Lamps(told), new Walk(told));
        var (queue, progress) = (NewQueue(), new List<float>());
        queue.Progressed += progress.Add;
        var run = queue.RunAsync([walk, lamps, new Free(told), map], CancellationToken.None);
        // Map stands last in the list yet starts first, and walk and lamps are held back.
        Assert.Equal(["Map", "Free"], told);

        // A failed initializer still releases those that wait for it: Lamps starts next, and the
        // failure shows in the result and the closing line.
        map.Done.SetException(new InvalidOperationException("burnt"));
        host.Step();
        Assert.Equal("Lamps", told[^1]);
        lamps.Done.SetResult();
        host.Step();
        Assert.Equal("Walk", told[^1]);
        walk.Done.SetResult();
        host.Step();

        Assert.False(run.Result);
        // Four initializers give a quarter each, the failed Map included.
        Assert.Equal([0.25f, 0.5f, 0.75f, 1], progress);
        Assert.Contains(told, x => x.Contains("burnt"));
        Assert.Equal(["Done Initializing Walk", "Entry initialization done!", "Failed initializations: Map"], told[^3..]);
    }

    [Fact]
    public void One_that_fails_before_it_waits_for_anything_stops_no_other()
    {
        var map = new Map(told);
        var queue = NewQueue();
        // Hasty throws from the call itself, before there is a task to await.
        var run = queue.RunAsync([new Hasty(told), map], CancellationToken.None);
        map.Done.SetResult();
        host.Step();
        host.Step();
        Assert.False(run.Result);
        Assert.Equal(["Hasty"], queue.Failed);
        Assert.Contains(told, x => x.Contains("fell over"));
        Assert.Contains("Done Initializing Map", told);
    }

    [Fact]
    public void Those_who_wait_for_each_other_are_named()
    {
        var queue = NewQueue();
        var run = queue.RunAsync([new Head(told), new Tail(told)], CancellationToken.None);
        // RunAsync is called outside Assert.Throws, so the error has to arrive through the task.
        // GetResult rethrows it as it is, where Wait or Result would wrap it in an
        // AggregateException.
        Assert.Contains("Head blocked by: Tail", Assert.Throws<InvalidOperationException>(() => run.GetAwaiter().GetResult()).Message);
    }

    [Fact]
    public void A_cancelled_start_ends_though_an_initializer_never_does()
    {
        using var cancel = new CancellationTokenSource();
        var run = NewQueue().RunAsync([new Map(told), new Lamps(told)], cancel.Token);
        cancel.Cancel();
        host.Step();
        // Map ignores the token and its Done is left open, yet the run ends normally with false
        // rather than as a cancelled task.
        Assert.True(run.IsCompletedSuccessfully);
        Assert.False(run.Result);
        Assert.DoesNotContain("Lamps", told);
    }

    [Fact]
    public void Nothing_to_do_is_done_at_once() => Assert.True(NewQueue().RunAsync([], CancellationToken.None).Result);
}
