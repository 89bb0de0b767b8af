using System.Collections;

namespace Nightlore.Engine;

/// <summary>Steps all routines once per frame, in the order of their start.</summary>
public sealed class Routines
{
    private readonly List<Routine> running = [];

    internal Routine Start(Component owner, IEnumerator steps)
    {
        var routine = new Routine(owner, steps);
        if (owner.IsDestroyed || !owner.SceneObject.ActiveInHierarchy)
        {
            Log.Error($"{owner} can't start a routine: its object is not active.");
            routine.Stop();
            return routine;
        }

        routine.Step();
        if (routine.IsRunning)
            running.Add(routine);
        return routine;
    }

    internal void StopAll(Component owner)
    {
        for (var i = running.Count - 1; i >= 0; i--)
        {
            if (i < running.Count && ReferenceEquals(running[i].Owner, owner))
                running[i].Stop();
        }
    }

    internal void Step()
    {
        var count = running.Count;
        for (var i = 0; i < count; i++)
            running[i].Step();
        running.RemoveAll(static x => !x.IsRunning);
    }
}
