using System.Diagnostics;

namespace Nightlore.Engine;

/// <summary>What other threads are doing for the game: reading files, asking the world. The game hears of it in a frame, never at once.</summary>
internal sealed class OtherThreads(WaitQueue frames)
{
    /// <summary>Longer than any call takes, however busy the machine is. What is held up for good must not hold up the frames.</summary>
    private static readonly TimeSpan patience = TimeSpan.FromMinutes(1);

    private static readonly TimeSpan mostAtEnd = TimeSpan.FromSeconds(5);

    private readonly object gate = new();
    private readonly List<long> calls = [];
    private int works;

    /// <summary>Work of this machine, which comes to its end.</summary>
    public Task<T> Follow<T>(Task<T> work)
    {
        lock (gate)
            works++;
        return TellGame(work, () => works--);
    }

    /// <summary>Something that others may hold up.</summary>
    public Task<T> FollowCall<T>(Task<T> call)
    {
        var time = Stopwatch.GetTimestamp();
        lock (gate)
            calls.Add(time);
        return TellGame(call, () => calls.Remove(time));
    }

    /// <summary>A file that is being written when the game ends is written to its end.</summary>
    public void Finish()
    {
        var start = Stopwatch.GetTimestamp();
        lock (gate)
        {
            while (works > 0 && mostAtEnd - Stopwatch.GetElapsedTime(start) is { Ticks: > 0 } left)
                Monitor.Wait(gate, left);
        }
    }

    public void WaitUntilDone()
    {
        lock (gate)
        {
            while (works > 0)
                Monitor.Wait(gate);
            while (calls.Count > 0 && patience - Stopwatch.GetElapsedTime(calls[^1]) is { Ticks: > 0 } left)
                Monitor.Wait(gate, left);
        }
    }

    private Task<T> TellGame<T>(Task<T> task, Action forget)
    {
        var told = new TaskCompletionSource<T>();
        task.ContinueWith(
            done =>
            {
                frames.Post(_ => told.SetFromTask(done), null);
                lock (gate)
                {
                    forget();
                    Monitor.PulseAll(gate);
                }
            },
            TaskContinuationOptions.ExecuteSynchronously);
        return told.Task;
    }
}
