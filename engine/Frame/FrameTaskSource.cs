namespace Nightlore.Engine;

/// <summary>A task that the game ends itself. Whoever awaits it goes on with the next tasks, not in the middle of the call that ends it.</summary>
public sealed class FrameTaskSource<T>
{
    private readonly TaskCompletionSource<T> source = new();
    private bool isEnded;

    public Task<T> Task => source.Task;

    /// <summary>Only the first result counts.</summary>
    public bool TrySetResult(T result)
    {
        if (isEnded)
            return false;
        isEnded = true;
        Host.Current.Tasks.Post(_ => source.SetResult(result), null, isNews: false);
        return true;
    }
}
