using Nightlore.Engine;

namespace Brindle;

/// <summary>A lock for one holder among the game's own tasks. Waiting tasks check it once per frame.</summary>
public sealed class FrameTaskSemaphoreSlim : IDisposable
{
    private int counter;

    public bool IsLocked => counter > 0;

    /// <summary>Completes at once when the lock is free.</summary>
    public async Task WaitAsync()
    {
        while (counter >= 1)
            await Wait.Until(() => counter == 0);
        counter++;
    }

    /// <summary>Holds the lock until the result is disposed. A task could be disposed, too, so that a forgotten `await` would compile.</summary>
    public async ValueTask<IDisposable> EnterAsync()
    {
        await WaitAsync();
        return new Release(Release);
    }

    /// <summary>Releases the lock. A release too many is ignored, because it would let two holders in at once.</summary>
    public void Release()
    {
        if (counter == 0)
            Log.Error("A lock was released that nobody held.");
        else
            counter--;
    }

    public void Dispose() => counter = 0;
}
