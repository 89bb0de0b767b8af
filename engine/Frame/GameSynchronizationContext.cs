/*
 * Queues continuations for the game's thread, while Send from another thread also blocks until its
 * call has run there.
 */
namespace Nightlore.Engine;

/// <summary>Makes code after a plain await continue on the game's thread, in the frame's task step.</summary>
internal sealed class GameSynchronizationContext(WaitQueue queue, Thread thread) : SynchronizationContext
{
    public override void Post(SendOrPostCallback call, object? state) => queue.Post(call, state, wakesHost: Thread.CurrentThread != thread);

    public override void Send(SendOrPostCallback call, object? state)
    {
        // Queuing and waiting here would deadlock, since this thread is the one that runs the
        // queue.
        if (Thread.CurrentThread == thread)
        {
            call(state);
            return;
        }

        using var done = new ManualResetEventSlim();
        queue.Post(_ =>
        {
            try
            {
                call(state);
            }
            finally
            {
                // Releases the waiting sender even if the call throws; the exception isn't passed
                // to it.
                done.Set();
            }
        }, null);
        done.Wait();
    }

    public override SynchronizationContext CreateCopy() => this;
}
