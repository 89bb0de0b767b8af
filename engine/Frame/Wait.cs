namespace Nightlore.Engine;

/// <summary>The ways to wait in the game. All resume on the game's thread; a cancelled wait ends as cancelled at the next frame.</summary>
public static class Wait
{
    public static Task NextFrame(CancellationToken cancel = default) => Frames(1, cancel);

    public static Task Frames(int count, CancellationToken cancel = default)
    {
        var host = Host.Current;
        var due = host.Time.Frame + count;
        return host.Tasks.Until(() => host.Time.Frame >= due, cancel);
    }

    /// <summary>Completes after everything of this frame is drawn.</summary>
    public static Task EndOfFrame(CancellationToken cancel = default) => Host.Current.EndTasks.Until(static () => true, cancel);

    /// <summary>Waits in the game's time, which may stand still or run faster.</summary>
    public static Task Seconds(double seconds, CancellationToken cancel = default)
    {
        var time = Host.Current.Time;
        var due = time.Seconds + seconds;
        return Host.Current.Tasks.Until(() => time.Seconds >= due, cancel);
    }

    public static Task UnscaledSeconds(double seconds, CancellationToken cancel = default)
    {
        var time = Host.Current.Time;
        var due = time.UnscaledSeconds + seconds;
        return Host.Current.Tasks.Until(() => time.UnscaledSeconds >= due, cancel);
    }

    /// <summary>Waits for a condition, which is tested once per frame. If it is already true, the task is complete at once.</summary>
    public static Task Until(Func<bool> condition, CancellationToken cancel = default) =>
        condition() ? Task.CompletedTask : Host.Current.Tasks.Until(condition, cancel);

    /// <summary>Runs work on another thread. Code that awaits it continues on the game's thread.</summary>
    public static Task<T> ForWork<T>(Func<T> work) => Host.CurrentOrNull is { } host ? host.BackgroundWork.Track(Task.Run(work)) : Task.Run(work);

    public static Task ForWork(Action work) => ForWork(() =>
    {
        work();
        return true;
    });

    /// <summary>Runs work that may wait for others, such as a server. It is over when its task is.</summary>
    public static Task<T> ForWork<T>(Func<Task<T>> work) => Host.CurrentOrNull is { } host ? host.BackgroundWork.TrackCall(Task.Run(work)) : Task.Run(work);

    public static Task ForWork(Func<Task> work) => ForWork(async () =>
    {
        await work();
        return true;
    });

    /// <summary>Lets a task run without waiting for it. If it fails, the exception is logged.</summary>
    public static async void Forget(this Task task)
    {
        try
        {
            await task;
        }
        catch (OperationCanceledException)
        {
        }
        catch (Exception e)
        {
            Log.Exception(e, "A task that nobody awaits");
        }
    }
}
