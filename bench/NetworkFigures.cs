using System.Diagnostics;
using System.Globalization;
using Autofac;
using Duskmere;
using Nightlore.Engine;
using Nightlore.Server;

namespace Nightlore.Bench;

/// <summary>Measures the start of the game step by step, and a request to the world.</summary>
public static class NetworkFigures
{
    private const string Step = "Done Initializing ";

    public static void Run()
    {
        var folder = Directory.CreateTempSubdirectory("network-figures").FullName;
        var server = Task.Run(() => WorldServer.StartAsync(new() { Data = Path.Combine(folder, "world") })).GetAwaiter().GetResult();
        try
        {
            Play(server.Address, folder, "First start, all content is fetched", measuresCalls: false);
            Play(server.Address, folder, "Second start", measuresCalls: true);
        }
        finally
        {
            Task.Run(async () => await server.DisposeAsync()).Wait();
            Directory.Delete(folder, recursive: true);
        }
    }

    private static void Play(string address, string folder, string name, bool measuresCalls)
    {
        TypeRegistry.Add(typeof(GameLifetimeScope).Assembly);
        var watch = Stopwatch.StartNew();
        var steps = new List<(string Name, double Milliseconds)>();
        var isStarted = false;
        using var host = new Host();
        Engine.ContentFolder.Use(host, Engine.ContentFolder.Find());
        host.Part<DataFolder>().Path = Path.Combine(folder, "device");
        host.Part<CloudFolder>().Path = Path.Combine(folder, "cloud");
        host.Part<WorldAddress>().Address = address;
        host.Part<StartDetour>().WithoutTutorial = true;
        host.Part<GameLog>().Logger.Output = x =>
        {
            if (x.Text.IndexOf(Step, StringComparison.Ordinal) is > 0 and var at)
                steps.Add((x.Text[(at + Step.Length)..], watch.Elapsed.TotalMilliseconds));
            isStarted |= x.Text.Contains("Game start after");
        };
        BootScene.Load(host);
        while (!isStarted)
            host.Step();

        Console.WriteLine(string.Create(CultureInfo.InvariantCulture, $"  {name}: {watch.Elapsed.TotalMilliseconds:0} ms. What ended when:"));
        foreach (var group in steps.GroupBy(x => Math.Round(x.Milliseconds / 10) * 10))
            Console.WriteLine(string.Create(CultureInfo.InvariantCulture, $"  {group.Key,6:0} ms  {string.Join(", ", group.Select(x => x.Name))}"));
        if (!measuresCalls)
            return;
        var scene = new GalleryScene(host);
        Greetings.Close(scene, () => host.Step());
        while (!host.Part<AssetLibrary>().IsIdle)
            host.Step();
        MeasureCalls(host);
    }

    private static void MeasureCalls(Host host)
    {
        var network = GameLifetimeScope.FindFast()!.Container!.Resolve<NetworkService>();
        Measure.Print("a frame, nothing painted", () => host.Step(0));
        Measure.Print("a call there and back, frames without pause", () => Fetch<SyncRequest, SyncResponse>(new() { OnlyBubbles = true }));
        Measure.Print("a remembered answer", () => Fetch<UserDataRequest, UserDataResponse>(new() { IDs = [network.Uid!] }));

        void Fetch<REQ, RES>(REQ request) where REQ : GameRequest where RES : GameResponse, new()
        {
            var answer = network.Do(request).ResponseHandling(ResponseHandling.None).FetchAsync<RES>();
            while (!answer.IsCompleted)
                host.Step(0);
            if (answer.Result is not { IsErroredOrMaintenance: false })
                throw new InvalidOperationException($"The world refused a {typeof(REQ).Name}.");
        }
    }
}
