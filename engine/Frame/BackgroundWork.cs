using System.Diagnostics;

namespace Nightlore.Engine;

/// <summary>
/// The work that other threads do for the game, such as reading files or calling a server. The game receives the results in a frame's task step.
/// </summary>
internal sealed class BackgroundWork(WaitQueue frames)
{
    /// <summary>
    /// The longest time that a frame waits for a call: longer than any takes on a busy machine, but a call that never ends must not stop the frames.
    /// </summary>
    private static readonly TimeSpan callTimeout = TimeSpan.FromMinutes(1);

    private static readonly TimeSpan exitTimeout = TimeSpan.FromSeconds(5);

    private readonly object gate = new();
    private readonly List<long> calls = [];
    private int runningCount;

    /// <summary>Follows work that is done on this machine alone, and therefore always ends.</summary>
    public Task<T> Track<T>(Task<T> work)
    {
        lock (gate)
            runningCount++;
        return PostResult(work, () => runningCount--);
    }

    /// <summary>Follows a call that depends on others, such as a server, and may never end.</summary>
    public Task<T> TrackCall<T>(Task<T> call)
    {
        var time = Stopwatch.GetTimestamp();
        lock (gate)
            calls.Add(time);
        return PostResult(call, () => calls.Remove(time));
    }

    /// <summary>Waits for work that is still running when the game ends, so that files are written completely.</summary>
    public void Finish()
    {
        var start = Stopwatch.GetTimestamp();
        lock (gate)
        {
            while (runningCount > 0 && exitTimeout - Stopwatch.GetElapsedTime(start) is { Ticks: > 0 } left)
                Monitor.Wait(gate, left);
        }
    }

    public void WaitUntilDone()
    {
        lock (gate)
        {
            while (runningCount > 0)
                Monitor.Wait(gate);
            while (calls.Count > 0 && callTimeout - Stopwatch.GetElapsedTime(calls[^1]) is { Ticks: > 0 } left)
                Monitor.Wait(gate, left);
        }
    }

    private Task<T> PostResult<T>(Task<T> task, Action forget)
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
