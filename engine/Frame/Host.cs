using System.Diagnostics;

namespace Nightlore.Engine;

/// <summary>
/// Everything that would otherwise be global: scenes, clocks, tasks, the steps of the frame.
/// One thread runs one host at a time; a test makes its own and steps it by hand.
/// </summary>
public sealed class Host : IDisposable
{
    [ThreadStatic]
    private static Host? current;

    /// <summary>While time is sped up, this many frames pass for each that is drawn.</summary>
    private const int UnseenFrames = 30;

    private readonly Dictionary<Type, object> parts = [];
    private readonly List<Action>[] steps = [.. Enum.GetValues<FrameStep>().Select(_ => new List<Action>())];
    private readonly Host? former = current;
    private readonly SynchronizationContext? formerContext = SynchronizationContext.Current;
    private readonly CancellationTokenSource exit = new();
    private bool isDisposed;
    private int hurries;

    public Host()
    {
        current = this;
        SynchronizationContext.SetSynchronizationContext(new GameSynchronizationContext(Tasks, Thread.CurrentThread));
        Scenes = new();

        On(FrameStep.Starts, RunStarts);
        On(FrameStep.Update, Updates.Update);
        On(FrameStep.Tasks, Tasks.Run);
        On(FrameStep.Routines, Routines.Step);
        On(FrameStep.LateUpdate, Updates.LateUpdate);
        On(FrameStep.LateStarts, RunStarts);
        On(FrameStep.EndTasks, EndTasks.Run);
        On(FrameStep.Destruction, DestroyQueue.Run);
    }

    public static Host Current => current ?? throw new InvalidOperationException("No host runs on this thread; make a Host first.");

    public static Host? CurrentOrNull => current;

    public GameTime Time { get; } = new();
    public Scenes Scenes { get; }
    public Routines Routines { get; } = new();
    public ListPool Lists { get; } = new();

    /// <summary>The source of all random numbers in the game; tests give it a seed.</summary>
    public Random Random { get; set; } = new();

    /// <summary>Receives the engine's log entries. If null, they are printed in the console.</summary>
    public Action<LogEntry>? LogSink { get; set; }

    /// <summary>Cancelled when the game ends.</summary>
    public CancellationToken ExitToken => exit.Token;

    /// <summary>Whether the game is minimised or asleep: clocks stand still, nothing is drawn, but resumed tasks run.</summary>
    public bool IsSuspended { get; private set; }

    public event Action<bool>? SuspendedChanged;

    /// <summary>
    /// Whether a frame begins only when other threads have done what the game requested, so that its time doesn't run ahead of files and
    /// connections on a slow machine. Meant for frames that are stepped by code; those of a window don't wait.
    /// </summary>
    public bool WaitsForBackgroundWork { get; set; } = true;

    internal WaitQueue Tasks { get; } = new();
    internal BackgroundWork BackgroundWork => field ??= new(Tasks);
    internal WaitQueue EndTasks { get; } = new();
    internal UpdateList Updates { get; } = new();
    internal Queue<Component> Starts { get; } = new();
    internal int LayoutChanges;
    internal int HeldObjects;
    internal DestroyQueue DestroyQueue { get; } = new();

    /// <summary>Raised with a transform whose children were added, removed, reordered, or switched on or off.</summary>
    internal event Action<Transform>? ArrangementChanged;

    /// <summary>Returns the host's only instance of a subsystem, created at its first use. Its constructor may take the host.</summary>
    public T Part<T>() where T : class
    {
        if (!parts.TryGetValue(typeof(T), out var part))
        {
            part = typeof(T).GetConstructor([typeof(Host)]) is null ? Activator.CreateInstance<T>() : Activator.CreateInstance(typeof(T), this)!;
            parts.Add(typeof(T), part);
        }
        return (T)part;
    }

    /// <summary>Adds work to a step of every frame, after the work that is already there. Disposing the result removes it.</summary>
    public IDisposable On(FrameStep step, Action work)
    {
        steps[(int)step].Add(work);
        return new Release(() => steps[(int)step].Remove(work));
    }

    /// <summary>Runs one frame of the given length.</summary>
    public void Step(double seconds = 1 / 60.0)
    {
        // Each of these frames takes a second of the game's time, but hardly any unscaled time, so that waits for a server aren't given up early.
        for (var i = 0; i < UnseenFrames && hurries > 0; i++)
            Step(0.001, 1000, isSeen: false);
        Step(seconds, 1, isSeen: true);
    }

    /// <summary>Speeds up the game's time until the result is disposed, so that fades, walks and waits are soon over.</summary>
    public IDisposable Hurry()
    {
        hurries++;
        return new Release(() => hurries--);
    }

    private void Step(double seconds, float pace, bool isSeen)
    {
        if (WaitsForBackgroundWork)
            BackgroundWork.WaitUntilDone();
        if (IsSuspended)
        {
            Run(FrameStep.Input);
            Run(FrameStep.Tasks);
            return;
        }

        Time.Advance(seconds, pace);
        for (var step = FrameStep.Input; step <= FrameStep.Assets; step++)
        {
            if (isSeen || step is not (FrameStep.Input or FrameStep.Draw))
                Run(step);
        }
    }

    /// <summary>
    /// Waits between two frames. Results from other threads are handled at once: a start that requests one thing after another
    /// would otherwise wait for a frame each time.
    /// </summary>
    internal void Idle(TimeSpan time)
    {
        var start = Stopwatch.GetTimestamp();
        while (time - Stopwatch.GetElapsedTime(start) is { Ticks: > 0 } left && Tasks.WaitForPost(left))
            Run(FrameStep.Tasks);
    }

    /// <summary>Runs frames of a sixtieth of a second until the time is over.</summary>
    public void Run(double seconds)
    {
        for (var frames = (int)Math.Ceiling(seconds * 60 - 1e-9); frames > 0; frames--)
            Step();
    }

    public void Suspend(bool suspended)
    {
        if (IsSuspended == suspended)
            return;
        IsSuspended = suspended;
        SuspendedChanged.Tell(suspended, "the pause of the game");
    }

    internal void TellArrangementChanged(Transform parent)
    {
        parent.NoteLayoutChange();
        ArrangementChanged?.Invoke(parent);
    }

    private void Run(FrameStep step)
    {
        var works = steps[(int)step];
        for (var i = 0; i < works.Count; i++)
        {
            try
            {
                works[i]();
            }
            catch (Exception e)
            {
                Log.Exception(e, $"The frame's step {step}");
            }
        }
    }

    private void RunStarts()
    {
        while (Starts.TryDequeue(out var component))
            component.Start();
    }

    public void Dispose()
    {
        if (isDisposed)
            return;
        isDisposed = true;
        if (Log.Home == this)
            Log.Home = null;
        exit.TellCancelled("the end of the game");
        Scenes.UnloadAll();
        Tasks.CancelAll();
        EndTasks.CancelAll();
        foreach (var part in parts.Values.OfType<IDisposable>().Reverse().ToArray())
            part.Dispose();
        BackgroundWork.Finish();

        if (current == this)
        {
            current = former;
            SynchronizationContext.SetSynchronizationContext(formerContext);
        }
    }
}
