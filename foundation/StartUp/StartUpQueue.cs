using System.Reflection;
using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// Runs the asynchronous initializers in the order that their dependencies allow. If one fails, those that wait for it still run, but the start fails.
/// </summary>
public sealed class StartUpQueue
{
    private static readonly Type[] exclude = [typeof(IGameEntryPointInitializerAsync), typeof(IDisposable)];

    private readonly List<Blocked> blockedBy = [];
    private readonly HashSet<Type> done = [];
    private readonly List<(IGameEntryPointInitializerAsync Initializer, Task Task)> processing = [];
    private readonly List<string> failed = [];
    private readonly Action<LogLevel, string> log;
    private int finished;
    private int count;

    private sealed record Blocked(IGameEntryPointInitializerAsync Initializer, HashSet<Type> Blockers)
    {
        public string Description => $"{Initializer.Description} blocked by: {string.Join(",", Blockers.Select(x => x.Name))}";
    }

    public StartUpQueue(Action<LogLevel, string> log) => this.log = log;

    /// <summary>Raised with the part of the initializers that has finished, from 0 to 1.</summary>
    public event Action<float>? Progressed;

    /// <summary>Classes of the initializers that failed.</summary>
    public IReadOnlyList<string> Failed => failed;

    /// <summary>The exception of the first initializer that failed.</summary>
    public Exception? Reason { get; private set; }

    /// <summary>Descriptions of the initializers that run, and of those that wait, with what they wait for.</summary>
    public IEnumerable<string> StillBusy => processing.Select(x => x.Initializer.Description).Concat(blockedBy.Select(x => x.Description));

    /// <summary>Returns false when an initializer failed or the start was cancelled. Initializers that still run then aren't stopped.</summary>
    public async Task<bool> RunAsync(IReadOnlyList<IGameEntryPointInitializerAsync> initializers, CancellationToken cancel)
    {
        var cancelled = new TaskCompletionSource();
        using var registration = cancel.Register(cancelled.SetResult);
        count = initializers.Count;
        Build(initializers, cancel);
        Release(cancel);
        while ((blockedBy.Count > 0 || processing.Count > 0) && !cancel.IsCancellationRequested)
        {
            if (processing.Count == 0)
                throw new InvalidOperationException($"These initializers wait for each other: {string.Join("; ", StillBusy)}");
            var next = await Task.WhenAny([.. processing.Select(x => x.Task), cancelled.Task]);
            if (next == cancelled.Task)
                break;
            Finish(processing.FindIndex(x => x.Task == next));
            Release(cancel);
        }

        log(LogLevel.Log, "Entry initialization done!");
        if (failed.Count == 0)
            return !cancel.IsCancellationRequested;
        log(LogLevel.Warning, $"Failed initializations: {string.Join(",", failed)}");
        return false;
    }

    /// <summary>Returns the class of an initializer and its interfaces, without the general ones that identify no initializer.</summary>
    public static IEnumerable<Type> ProvidedBy(IGameEntryPointInitializerAsync initializer) =>
        initializer.GetType().GetInterfaces().Prepend(initializer.GetType()).Except(exclude);

    private void Build(IReadOnlyList<IGameEntryPointInitializerAsync> initializers, CancellationToken cancel)
    {
        var provided = initializers.SelectMany(ProvidedBy).ToHashSet();
        foreach (var initializer in initializers)
        {
            var blockers = initializer.GetType().GetCustomAttributes<GameEntryPointInitializeAfterAttribute>(inherit: true)
                .Select(x => x.AfterType).ToHashSet();
            if (blockers.Count == 0)
            {
                Start(initializer, cancel);
                continue;
            }
            // Types that no initializer provides don't block anything.
            blockers.IntersectWith(provided);
            blockedBy.Add(new(initializer, blockers));
        }
    }

    private void Release(CancellationToken cancel)
    {
        for (var i = 0; i < blockedBy.Count; i++)
        {
            if (!blockedBy[i].Blockers.IsSubsetOf(done))
                continue;
            var free = blockedBy[i];
            blockedBy.RemoveAt(i);
            // An initializer that finishes at once may unblock others that come before it in the list.
            i = Start(free.Initializer, cancel) ? i - 1 : -1;
        }
    }

    /// <summary>Returns false when the initializer finished at once.</summary>
    private bool Start(IGameEntryPointInitializerAsync initializer, CancellationToken cancel)
    {
        if (Begin(initializer, cancel) is { } task)
        {
            processing.Add((initializer, task));
            return true;
        }
        Provide(initializer);
        return false;
    }

    /// <summary>Treats an exception before the first await like any other failure.</summary>
    private static Task? Begin(IGameEntryPointInitializerAsync initializer, CancellationToken cancel)
    {
        try
        {
            return initializer.InitializeOnEntryAsync(cancel);
        }
        catch (Exception e)
        {
            return Task.FromException(e);
        }
    }

    private void Finish(int index)
    {
        var (initializer, task) = processing[index];
        processing.RemoveAt(index);
        log(LogLevel.Log, $"Initializing {initializer.Description}");
        if (task.IsCompletedSuccessfully)
        {
            log(LogLevel.Log, $"Done Initializing {initializer.Description}");
        }
        else
        {
            var reason = task.Exception?.Flatten().InnerExceptions[0] ?? new OperationCanceledException();
            log(LogLevel.Error, $"Exception thrown during awaiting initialization of {initializer.Description}");
            log(LogLevel.Error, reason.ToString());
            failed.Add(initializer.GetType().Name);
            Reason ??= reason;
        }
        Provide(initializer);
    }

    private void Provide(IGameEntryPointInitializerAsync initializer)
    {
        done.UnionWith(ProvidedBy(initializer));
        Progressed?.Invoke(++finished / (float)count);
    }
}
