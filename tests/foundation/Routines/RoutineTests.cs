/*
 * Checks how routines, groups of them, a frame-based lock and routine cancellation behave as the
 * frames of a Host go by. Iterators write what they do into the told list, and the assertions
 * compare that list, or the state of the returned routine, once the host has stepped or run. xUnit
 * builds a new instance for each case, so host, factory and list start fresh and Dispose ends the
 * host.
 */
using System.Collections;
using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Routines;

public sealed class RoutineTests : IDisposable
{
    private readonly Host host = new();
    private readonly List<string> told = [];
    private readonly RoutineFactory factory;

    public RoutineTests() => factory = new(new SceneObject("scope"));

    public void Dispose() => host.Dispose();

    /// <summary>
    /// An iterator does nothing until it is first advanced, so an entry in told proves that
    /// somebody ran it: Count("a", 2) writes a0, yields, writes a1, yields and then ends.
    /// </summary>
    private IEnumerator Count(string name, int frames)
    {
        for (var i = 0; i < frames; i++)
        {
            told.Add($"{name}{i}");
            yield return null;
        }
    }

    [Fact]
    public void A_sequence_runs_one_after_another_and_a_parallel_group_all_together()
    {
        var sequence = new RoutinesInSequence(factory.StartRoutine);
        sequence.Add(Count("a", 2));
        sequence.Add(Count("b", 2));
        var routine = factory.StartRoutine(sequence);
        host.Run(0.3);
        Assert.Equal(["a0", "a1", "b0", "b1"], told);
        Assert.False(routine.IsRunning);

        told.Clear();
        var parallel = new RoutinesInParallel(factory.StartRoutine, Count("a", 2), Count("b", 1));
        factory.StartRoutine(parallel);
        // This one joins a group that has already been started, and its c0 is expected behind a1,
        // the second step of a.
        parallel.Add(Count("c", 1));
        host.Run(0.3);
        Assert.Equal(["a0", "b0", "a1", "c0"], told);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_group_goes_on_when_one_of_its_routines_fails(bool inSequence)
    {
        static IEnumerator Fail()
        {
            yield return null;
            throw new InvalidOperationException("the ladder broke");
        }

        host.LogSink = x => told.Add(x.Exception!.Message);
        IRoutineGroup group = inSequence ? new RoutinesInSequence(factory.StartRoutine) : new RoutinesInParallel(factory.StartRoutine);
        group.Add(Fail());
        group.Add(Count("a", 1));
        var routine = factory.StartRoutine(group);
        host.Run(0.3);
        // Sorted, because the two kinds of group differ in order: a sequence reaches a0 after the
        // failure, while a parallel group writes a0 before it.
        Assert.Equal(["a0", "the ladder broke"], told.Order());
        Assert.False(routine.IsRunning);
    }

    [Fact]
    public async Task A_lock_lets_one_in_at_a_time_whatever_is_released()
    {
        host.LogSink = _ => told.Add("logged");
        using var door = new FrameTaskSemaphoreSlim();
        // Releasing a lock that nobody holds writes one log entry instead of throwing, and it must
        // not leave a spare place, or second would get in beside first below.
        door.Release();
        Assert.Equal(["logged"], told);

        var first = await door.EnterAsync();
        var (second, third) = (door.WaitAsync(), door.WaitAsync());
        host.Step();
        Assert.False(second.IsCompleted || third.IsCompleted);
        first.Dispose();
        // Disposing the same entry twice counts as one release, so exactly one of the two waiters
        // gets in, which the exclusive or checks without caring which.
        first.Dispose();
        host.Step();
        Assert.True(second.IsCompleted ^ third.IsCompleted);
        // The remaining waiter takes over the lock with this release, hence IsLocked stays true.
        door.Release();
        host.Step();
        Assert.True(second.IsCompleted && third.IsCompleted && door.IsLocked);
    }

    [Fact]
    public void A_failure_inside_a_throwing_routine_reaches_its_starter()
    {
        static IEnumerator Fail()
        {
            yield return null;
            throw new InvalidOperationException("as asked");
        }
        Exception? failure = null;
        factory.StartRoutine(BbRoutineUtility.RunThrowingIterator(Fail(), x => failure = x));
        host.Step();
        Assert.Equal("as asked", failure?.Message);
    }

    [Fact]
    public void A_field_holds_one_routine_and_a_cancellation_ends_with_its_owner()
    {
        Component owner = new SceneObject("owner").AddComponent<RoutineBehaviourHooks>();
        Routine? field = null;
        var first = owner.StartRoutine(Count("a", 9), ref field);
        // Starting into a field that already holds a routine stops that routine. Nine frames are
        // far more than pass here, so neither could have ended by itself.
        var second = owner.StartRoutine(Count("b", 9), ref field);
        Assert.Equal((false, true), (first.IsRunning, second.IsRunning));
        owner.StopAndNullRoutine(ref field);
        Assert.False(second.IsRunning);
        Assert.Null(field);

        var source = new RoutineCancellationTokenSource(owner);
        // Before Start a Cancel leaves no trace; the same call after Start does count.
        source.Cancel();
        Assert.False(source.Token.IsCancellationRequested);
        source.Start();
        source.Cancel();
        Assert.True(source.Token.IsCancellationRequested);
        // Complete takes the earlier cancellation back, so the token reads false until the owner
        // is destroyed.
        source.Complete();
        using var tasks = owner.CreateDestroyOrExitCancellationTokenSource();
        Assert.False(source.Token.IsCancellationRequested || tasks.IsCancellationRequested);
        owner.SceneObject.DestroyNow();
        Assert.True(source.Token.IsCancellationRequested && tasks.IsCancellationRequested);
        Assert.False(default(RoutineCancellationToken).IsCancellationRequested);
    }
}
