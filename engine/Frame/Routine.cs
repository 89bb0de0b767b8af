using System.Collections;

namespace Nightlore.Engine;

/// <summary>
/// A running iterator. It may yield null (next frame), a <see cref="Pause"/>, a task, another routine or an iterator that runs to its end first.
/// </summary>
public sealed class Routine
{
    private readonly Stack<IEnumerator> steps = new();
    private object? waitsFor;
    private bool isStepping;

    internal Routine(Component owner, IEnumerator first)
    {
        Owner = owner;
        steps.Push(first);
    }

    public Component Owner { get; }
    public bool IsRunning { get; private set; } = true;

    /// <summary>Ends the routine and runs its `finally` blocks.</summary>
    public void Stop()
    {
        if (!IsRunning)
            return;
        IsRunning = false;
        if (!isStepping)
            Unwind();
    }

    internal void Step()
    {
        if (!IsRunning)
            return;
        isStepping = true;
        try
        {
            while (!IsWaiting() && IsRunning)
            {
                if (!steps.Peek().MoveNext())
                {
                    Dispose(steps.Pop());
                    IsRunning &= steps.Count > 0;
                    continue;
                }
                if (!IsRunning)
                    break;

                waitsFor = steps.Peek().Current;
                if (waitsFor is IEnumerator nested)
                {
                    steps.Push(nested);
                    waitsFor = null;
                }
                else if (waitsFor is null or not (Pause or Task or Routine))
                {
                    waitsFor = null;
                    break;
                }
            }
        }
        catch (Exception e)
        {
            Log.Exception(e, $"A routine of {Owner}");
            IsRunning = false;
        }
        finally
        {
            isStepping = false;
            if (!IsRunning)
                Unwind();
        }
    }

    private bool IsWaiting()
    {
        switch (waitsFor)
        {
            case Pause pause when !pause.IsOver(Owner):
            case Task { IsCompleted: false }:
            case Routine { IsRunning: true }:
                return true;
            case Task { IsCompletedSuccessfully: false } task:
                if (task.Exception is { } failure)
                    Log.Exception(failure.InnerException ?? failure, $"A task awaited by a routine of {Owner}");
                IsRunning = false;
                return false;
        }
        waitsFor = null;
        return false;
    }

    private void Unwind()
    {
        while (steps.TryPop(out var step))
            Dispose(step);
    }

    private void Dispose(IEnumerator step)
    {
        try
        {
            (step as IDisposable)?.Dispose();
        }
        catch (Exception e)
        {
            Log.Exception(e, $"The end of a routine of {Owner}");
        }
    }
}

/// <summary>Lets a routine wait for a time or a condition. One instance serves one wait.</summary>
public sealed class Pause
{
    private readonly double seconds;
    private readonly Func<bool>? condition;
    private double until;
    private long? begun;

    private Pause(double seconds, Func<bool>? condition) => (this.seconds, this.condition) = (seconds, condition);

    public static Pause Seconds(double seconds) => new(seconds, null);

    public static Pause Until(Func<bool> condition) => new(0, condition);

    internal bool IsOver(Component owner)
    {
        if (condition is not null)
            return condition();
        var time = owner.Host.Time;
        if (begun is null)
            (begun, until) = (time.Frame, time.Seconds + seconds);
        else if (owner.SceneObject.StandsStill)
            until += time.Delta;
        // A pause never ends in the frame in which it began: a loop with pauses of no length would never leave the frame.
        return time.Seconds >= until && time.Frame > begun;
    }
}
