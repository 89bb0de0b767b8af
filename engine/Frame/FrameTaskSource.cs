namespace Nightlore.Engine;

/// <summary>A task that the game completes itself. Code that awaits it continues in the next task step, not inside the completing call.</summary>
public sealed class FrameTaskSource<T>
{
    private readonly TaskCompletionSource<T> source = new();
    private bool isEnded;

    public Task<T> Task => source.Task;

    /// <summary>Completes the task. Only the first result counts.</summary>
    public bool TrySetResult(T result)
    {
        if (isEnded)
            return false;
        isEnded = true;
        Host.Current.Tasks.Post(_ => source.SetResult(result), null, wakesHost: false);
        return true;
    }
}
