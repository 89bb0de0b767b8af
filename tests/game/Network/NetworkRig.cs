using System.Collections.Concurrent;
using System.Diagnostics;
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore.Tests;

/// <summary>The game's side of the network, on a host of its own, against a <see cref="FakeWorld"/>.</summary>
internal sealed class NetworkRig : IDisposable
{
    private readonly ManualResetEvent pause = new(false);
    private readonly string folder = Directory.CreateTempSubdirectory("nightlore-").FullName;

    /// <param name="web">The client of a real world; null for the fake one.</param>
    public NetworkRig(IWebClient? web = null)
    {
        Duskmere.Clock.Current = Clock;
        Host.Part<DataFolder>().Path = folder;
        Messenger = Host.Part<GameMessenger>().Messenger;
        Logger = new BConsole(Host, new() { Output = x => Log.Enqueue(x.Text) });
        (Factory, Popups) = Popups.Create();
        Cache = new(Incidentals, Logger);
        Input = new(Host.Part<EventSystem>(), new(Host), Messenger, Logger);
        Network = new(Logger, Incidentals, Cache, Input, Factory, Time, Files, Messenger, web ?? World, new()) { Uid = "me" };
        Content = new(Network, Files, Factory, Logger);
        Shards = new(Network, Content, Time);
        Timestamps = new(Network, Cache, Time, Shards, Logger);
        World.On<LoginRequest>(_ => new LoginResponse { Session = "first" });
    }

    public Host Host { get; } = new();
    public ManualClock Clock { get; } = new();
    public FakeWorld World { get; } = new();
    public ConcurrentQueue<string> Log { get; } = new();
    public Popups Popups { get; }
    public IPopupFactory Factory { get; }
    public IMessenger Messenger { get; }
    public ILogger Logger { get; }
    public TimeService Time { get; } = new();
    public FileService Files { get; } = new();
    public IncidentalService Incidentals { get; } = new();
    public NetworkCache Cache { get; }
    public InputService Input { get; }
    public NetworkService Network { get; }
    public JsonInvalidationService Content { get; }
    public ShardService Shards { get; }
    public NetworkCacheTimestampService Timestamps { get; }

    public string PathOf(string file) => Path.Combine(folder, file);

    public T Await<T>(Task<T> task)
    {
        Await((Task)task);
        return task.Result;
    }

    public void Await(Task task)
    {
        Until(() => task.IsCompleted);
        task.GetAwaiter().GetResult();
    }

    /// <summary>Runs frames until the condition holds. Files and connections work on other threads, so later frames leave them some time.</summary>
    public void Until(Func<bool> condition)
    {
        var time = Stopwatch.StartNew();
        for (var frames = 0; !condition(); frames++)
        {
            if (time.Elapsed.TotalMinutes > 2)
                throw new TimeoutException($"Nothing came of it. The log: {string.Join('\n', Log)}");
            Step();
            if (frames > 100)
                pause.WaitOne(1);
        }
    }

    /// <summary>Runs one frame, in which the clock moves on as well.</summary>
    public void Step()
    {
        Host.Step();
        Clock.Advance(1 / 60.0);
    }

    public void Run(double seconds)
    {
        for (var frames = seconds * 60; frames > 0; frames--)
            Step();
    }

    public void Login() => Await(Network.LoginAsync(new() { Clid = "credential", Uid = "me" }));

    public void Dispose()
    {
        Input.Dispose();
        Host.Dispose();
        // A save that has just begun is still being written on another thread.
        SpinWait.SpinUntil(HasDeletedFolder, TimeSpan.FromSeconds(5));
    }

    private bool HasDeletedFolder()
    {
        try
        {
            Directory.Delete(folder, recursive: true);
            return true;
        }
        catch (IOException)
        {
            return false;
        }
    }
}
