namespace Nightlore.Engine;

/// <summary>Waits and posted calls of one frame step, carried out in the order in which they came.</summary>
internal sealed class WaitQueue
{
    private readonly Lock gate = new();
    private readonly ManualResetEventSlim hasPosts = new();
    private readonly List<Entry> entries = [];
    private readonly List<Entry> running = [];

    private readonly record struct Entry(Func<bool>? IsDue, TaskCompletionSource? Waiter, CancellationToken Cancel, SendOrPostCallback? Call, object? State);

    /// <param name="wakesHost">Whether the call ends <see cref="WaitForPost"/>, as those from other threads do.</param>
    public void Post(SendOrPostCallback call, object? state, bool wakesHost = true)
    {
        lock (gate)
            entries.Add(new(null, null, default, call, state));
        if (wakesHost)
            hasPosts.Set();
    }

    /// <summary>Waits until another thread posts a call. Returns false if none did so in this time.</summary>
    public bool WaitForPost(TimeSpan time)
    {
        if (!hasPosts.Wait(time))
            return false;
        hasPosts.Reset();
        return true;
    }

    public Task Until(Func<bool> isDue, CancellationToken cancel)
    {
        if (cancel.IsCancellationRequested)
            return Task.FromCanceled(cancel);
        var waiter = new TaskCompletionSource();
        lock (gate)
            entries.Add(new(isDue, waiter, cancel, null, null));
        return waiter.Task;
    }

    /// <summary>Runs all entries. Those that are added meanwhile wait for the next run.</summary>
    public void Run()
    {
        lock (gate)
        {
            if (entries.Count == 0)
                return;
            running.AddRange(entries);
            entries.Clear();
        }

        var kept = 0;
        for (var i = 0; i < running.Count; i++)
        {
            if (!TryFinish(running[i]))
                running[kept++] = running[i];
        }

        running.RemoveRange(kept, running.Count - kept);
        lock (gate)
            entries.InsertRange(0, running);
        running.Clear();
    }

    /// <summary>Cancels all waits that are still open.</summary>
    public void CancelAll()
    {
        Entry[] left;
        lock (gate)
        {
            left = [.. entries];
            entries.Clear();
        }
        foreach (var entry in left)
            entry.Waiter?.TrySetCanceled();
    }

    private static bool TryFinish(in Entry entry)
    {
        try
        {
            if (entry.Call is { } call)
            {
                call(entry.State);
                return true;
            }
            if (entry.Cancel.IsCancellationRequested)
                return entry.Waiter!.TrySetCanceled(entry.Cancel);
            return entry.IsDue!() && entry.Waiter!.TrySetResult();
        }
        catch (Exception e)
        {
            if (entry.Waiter is not { } waiter || !waiter.TrySetException(e))
                Log.Exception(e, "A resumed task");
            return true;
        }
    }
}
