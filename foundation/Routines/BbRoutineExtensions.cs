using System.Collections;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Keeps at most one routine per field.</summary>
public static class BbRoutineExtensions
{
    public static Routine StartRoutine(this Component component, IEnumerator routine, ref Routine? handle)
    {
        component.StopRoutine(handle);
        return handle = component.StartRoutine(routine);
    }

    public static void StopAndNullRoutine(this Component component, ref Routine? handle)
    {
        component.StopRoutine(handle);
        handle = null;
    }
}

public static class BbRoutineUtility
{
    public static Routine StartThrowingRoutine(Component component, IEnumerator routine, Action<Exception?> done) =>
        component.StartRoutine(RunThrowingIterator(routine, done));

    /// <summary>Runs a routine and reports its end: with the exception if it failed, otherwise with null.</summary>
    public static IEnumerator RunThrowingIterator(IEnumerator routine, Action<Exception?> done)
    {
        while (true)
        {
            Exception? failure = null;
            var goesOn = false;
            try
            {
                goesOn = routine.MoveNext();
            }
            catch (Exception e)
            {
                failure = e;
            }

            if (!goesOn)
            {
                done(failure);
                yield break;
            }
            yield return routine.Current;
        }
    }
}

public static class BbTaskExtensions
{
    /// <summary>Returns a source that is cancelled with any of the given tokens, with the component, or with the game. The caller disposes it.</summary>
    public static CancellationTokenSource CreateDestroyOrExitCancellationTokenSource(this Component component, params CancellationToken[] tokens) =>
        CancellationTokenSource.CreateLinkedTokenSource([.. tokens, component.DestroyToken, component.Host.ExitToken]);
}
