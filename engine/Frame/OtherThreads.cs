using System.Diagnostics;

namespace Nightlore.Engine;

/// <summary>What other threads are doing for the game: reading files, asking the world. The game hears of it in a frame, never at once.</summary>
internal sealed class OtherThreads(WaitQueue frames)
{
    /// <summary>A server may keep a call waiting as long as it likes. Frames don't.</summary>
    private static readonly TimeSpan patience = TimeSpan.FromSeconds(5);

    private readonly object gate = new();
    private readonly List<long> begun = [];

    public Task<T> Do<T>(Func<Task<T>> work)
    {
        var told = new TaskCompletionSource<T>();
        var time = Stopwatch.GetTimestamp();
        lock (gate)
            begun.Add(time);
        Task.Run(work).ContinueWith(done =>
        {
            frames.Post(_ => told.SetFromTask(done), null);
            lock (gate)
            {
                begun.Remove(time);
                Monitor.PulseAll(gate);
            }
        }, TaskContinuationOptions.ExecuteSynchronously);
        return told.Task;
    }

    public void WaitUntilDone()
    {
        lock (gate)
        {
            while (begun.Count > 0 && patience - Stopwatch.GetElapsedTime(begun[^1]) is { Ticks: > 0 } left)
                Monitor.Wait(gate, left);
        }
    }
}
