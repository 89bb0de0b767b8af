namespace Nightlore.Server;

/// <summary>Knows when the next job is due, and wakes the loop that runs jobs when an earlier one is planned.</summary>
internal sealed class JobClock
{
    private readonly SemaphoreSlim planned = new(0);
    private long next, plannedMeanwhile;

    /// <summary>No job is due before this time, in Unix seconds. It may be too early, but never too late.</summary>
    public long Next => Volatile.Read(ref next);

    /// <summary>Until a job is planned, or the time is over.</summary>
    public Task WaitAsync(TimeSpan most, CancellationToken cancel) => planned.WaitAsync(most, cancel);

    /// <summary>Called before the list of jobs is read.</summary>
    public void BeginLook()
    {
        lock (planned)
            plannedMeanwhile = long.MaxValue;
    }

    /// <param name="first">When the first job of the list is due. Jobs that were planned since <see cref="BeginLook"/> may come earlier.</param>
    public void EndLook(long first)
    {
        lock (planned)
            Volatile.Write(ref next, Math.Min(first, plannedMeanwhile));
    }

    /// <param name="first">Of the jobs that were just stored; <see cref="long.MaxValue"/> if there were none.</param>
    public void Plan(long first)
    {
        if (first == long.MaxValue)
            return;
        lock (planned)
        {
            plannedMeanwhile = Math.Min(plannedMeanwhile, first);
            Volatile.Write(ref next, Math.Min(next, first));
        }
        if (planned.CurrentCount == 0)
            planned.Release();
    }
}
