/*
 * Starts all queued routines as one batch, each wrapped in a runner that removes itself from a set
 * when it ends; MoveNext starts the next batch once that set is empty.
 */
using System.Collections;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Runs routines at the same time. Those that are added in the meantime start when all others have ended.</summary>
public sealed class RoutinesInParallel : IRoutineGroup
{
    private readonly Queue<IEnumerator> queue;
    private readonly HashSet<RoutineRunner> runners = [];
    private readonly Func<IEnumerator, Routine> routineStarter;

    public RoutinesInParallel(Func<IEnumerator, Routine> routineStarter, params IEnumerator[]? routines)
    {
        this.routineStarter = routineStarter;
        queue = new(routines ?? []);
    }

    public object? Current => null;

    public void Add(IEnumerator routine) => queue.Enqueue(routine);

    public bool MoveNext()
    {
        if (runners.Count == 0 && queue.Count > 0)
        {
            // ToArray creates the runners now, because the lazy query would find the queue empty
            // after Clear.
            var starting = queue.Select(x => new RoutineRunner(x, ended => runners.Remove(ended))).ToArray();
            queue.Clear();
            // Registered before the start, because a routine may end while it is being started,
            // and its runner would then be added after its removal and never leave.
            runners.UnionWith(starting);
            foreach (var runner in starting)
                routineStarter(runner);
        }
        return runners.Count > 0 || queue.Count > 0;
    }

    public void Reset() { }
}
