using System.Collections;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Several routines that run as one.</summary>
public interface IRoutineGroup : IEnumerator
{
    void Add(IEnumerator routine);
}

/// <summary>Runs a routine and reports its end. A failure counts as an end too, because otherwise its group would wait for ever.</summary>
internal sealed class RoutineRunner(IEnumerator routine, Action<RoutineRunner> ended) : IEnumerator
{
    public object? Current => routine.Current;

    public bool MoveNext()
    {
        var goesOn = false;
        try
        {
            return goesOn = routine.MoveNext();
        }
        finally
        {
            if (!goesOn)
                ended(this);
        }
    }

    public void Reset() { }
}

/// <summary>Runs routines one after another. Lasts until its queue is empty and nothing runs.</summary>
public sealed class RoutinesInSequence(Func<IEnumerator, Routine> routineStarter, bool pauseDialogue = false) : IRoutineGroup
{
    private readonly Queue<IEnumerator> queue = new();
    private RoutineRunner? runner;

    /// <summary>Whether a story waits for the sequence.</summary>
    public bool PauseDialogue { get; } = pauseDialogue;
    public object? Current => runner?.Current;

    public void Add(IEnumerator routine) => queue.Enqueue(routine);

    public bool MoveNext()
    {
        if (runner is not null)
            return true;
        if (queue.TryDequeue(out var next))
        {
            runner = new(next, _ => runner = null);
            routineStarter(runner);
            if (runner is not null)
                return true;
        }
        return queue.Count > 0;
    }

    public void Reset() { }
}
