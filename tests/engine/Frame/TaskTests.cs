/*
 * Checks the waits and routines that the host resumes as its frames pass. Asynchronous waits go
 * through Tell, which adds a name to the shared list once its wait is over, so the list shows the
 * order of resumption. Routines write to the same list from their own bodies. Time moves only as a
 * test steps the host, while work on other threads runs at its own pace.
 */
using System.Collections;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Frame;

public sealed class TaskTests : IDisposable
{
    private readonly Host host = new();
    private readonly List<string> told = [];

    public void Dispose() => host.Dispose();

    private sealed class Owner : Component;

    /// <summary>
    /// Runs at once up to the wait, so waits are queued in the order in which Tell is called.
    /// </summary>
    private async Task Tell(string name, Func<Task> wait)
    {
        await wait();
        told.Add(name);
    }

    [Fact]
    public void Waits_resume_in_the_order_in_which_they_were_queued()
    {
        var ready = false;
        Tell("end", () => Wait.EndOfFrame()).Forget();
        Tell("two frames", () => Wait.Frames(2)).Forget();
        Tell("first", () => Wait.NextFrame()).Forget();
        Tell("second", () => Wait.NextFrame()).Forget();
        Tell("condition", () => Wait.Until(() => ready)).Forget();
        // The work may finish in any frame, so its name is filtered out of the comparisons and
        // awaited separately at the end.
        Tell("thread", async () => Assert.Equal(42, await Wait.ForWork(() => 42))).Forget();
        Assert.Empty(told);

        host.Step();
        // "end" was queued first but comes last, because the end of the frame follows the waits
        // for the next frame.
        Assert.Equal(["first", "second", "end"], told.Where(x => x != "thread"));
        ready = true;
        host.Step();
        Assert.Equal(["first", "second", "end", "two frames", "condition"], told.Where(x => x != "thread"));
        host.Until(() => told.Contains("thread"));
    }

    [Fact]
    public void What_is_being_written_as_the_game_ends_is_written_to_its_end()
    {
        var isWritten = false;
        using var slowDisk = new ManualResetEventSlim();
        Wait.ForWork(() =>
        {
            // The event is never set, so this just lasts 100 milliseconds. Dispose has to wait
            // that long for the flag to be true afterwards.
            slowDisk.Wait(100);
            isWritten = true;
        }).Forget();
        host.Dispose();
        Assert.True(isWritten);
    }

    [Fact]
    public void Game_time_follows_its_scale_and_no_frame_is_longer_than_a_tenth()
    {
        host.Time.Scale = 0.5f;
        Tell("game", () => Wait.Seconds(0.1)).Forget();
        Tell("real", () => Wait.UnscaledSeconds(0.1)).Forget();
        // The five seconds count as 0.1, which the scale halves to 0.05 of game time. That is
        // enough for the real wait only; the next step brings game time to 0.1.
        host.Step(5);
        Assert.Equal(["real"], told);
        host.Step(0.1);
        Assert.Equal(["real", "game"], told);
    }

    [Fact]
    public void In_a_hurry_game_time_flies_and_real_time_does_not()
    {
        Tell("real", () => Wait.UnscaledSeconds(1)).Forget();
        using (host.Hurry())
        {
            Tell("game", () => Wait.Seconds(20)).Forget();
            // One step passes the 20 seconds of game time but not the single real second. Once the
            // hurry is disposed, the same game wait outlasts a step.
            host.Step();
        }
        Assert.Equal(["game"], told);
        Tell("game", () => Wait.Seconds(20)).Forget();
        host.Step();
        Assert.Equal(["game"], told);
    }

    [Fact]
    public void Whoever_waits_is_released_by_cancelling_and_by_the_end_of_the_host()
    {
        using var cancel = new CancellationTokenSource();
        var cancelled = Wait.Seconds(100, cancel.Token);
        var left = Wait.Seconds(100);
        cancel.Cancel();
        host.Step();
        Assert.True(cancelled.IsCanceled);
        Assert.False(left.IsCompleted);
        // The end of the host cancels waits that are still pending, so whoever awaits them does
        // not hang.
        host.Dispose();
        Assert.True(left.IsCanceled);
    }

    [Fact]
    public void A_routine_steps_at_once_waits_and_cleans_up_when_its_object_is_switched_off()
    {
        var owner = new SceneObject("owner").AddComponent<Owner>();
        IEnumerator Inner()
        {
            told.Add("inner");
            yield return null;
            told.Add("inner end");
        }
        IEnumerator Outer()
        {
            try
            {
                told.Add("start");
                yield return Inner();
                yield return Pause.Seconds(0.05);
                told.Add("waited");
                yield return null;
                yield return Pause.Seconds(100);
            }
            finally
            {
                told.Add("end");
            }
        }

        // StartRoutine runs the body before it returns, through the nested routine and up to its
        // first yield, so both names are told without a step.
        var routine = owner.StartRoutine(Outer());
        Assert.Equal(["start", "inner"], told);
        host.Step(0.02);
        Assert.Equal("inner end", told[^1]);
        host.Run(0.1);
        Assert.Equal("waited", told[^1]);
        // Switching the object off ends the routine in the middle of its 100 second pause and runs
        // its finally block at once, without another step.
        owner.SceneObject.SetActive(false);
        Assert.Equal("end", told[^1]);
        Assert.False(routine.IsRunning);
    }

    [Fact]
    public void Pauses_of_no_length_let_the_frame_end()
    {
        var turns = 0;
        IEnumerator Steps()
        {
            // If a pause of zero went on within the same frame, all 100 turns would pass at once.
            // The limit makes that a failed assertion and not an endless loop.
            while (turns < 100)
            {
                turns++;
                yield return Pause.Seconds(0);
            }
        }
        new SceneObject("owner").AddComponent<Owner>().StartRoutine(Steps());
        Assert.Equal(1, turns);
        host.Step();
        Assert.Equal(2, turns);
    }

    [Fact]
    public void A_routine_that_waits_for_a_failed_task_ends_and_the_failure_is_logged()
    {
        host.LogSink = x => told.Add(x.Exception!.Message);
        IEnumerator Steps()
        {
            yield return Task.FromException(new InvalidOperationException("lost"));
            told.Add("went on");
        }
        // The task has already failed when it is yielded, so the routine is over before
        // StartRoutine returns and the code after the yield does not run.
        Assert.False(new SceneObject("owner").AddComponent<Owner>().StartRoutine(Steps()).IsRunning);
        Assert.Equal(["lost"], told);
    }
}
