using System.Diagnostics;
using System.Globalization;
using Nightlore.Server;

namespace Nightlore.Bench;

/// <summary>A world server in a separate process, so that the players' memory isn't counted, and the server can be killed.</summary>
internal sealed class WorldProcess : IDisposable
{
    public const string Command = "world";
    private const string Pause = "pause ";

    private readonly Process process;

    private WorldProcess(Process process, string address) => (this.process, Address) = (process, address);

    /// <summary>The server's address, with a "/" at its end.</summary>
    public string Address { get; }

    /// <summary>What the world has logged about calls and jobs that failed.</summary>
    public List<string> Failures { get; } = [];

    /// <summary>How long each garbage collection has paused the server, in milliseconds.</summary>
    public List<double> Pauses { get; } = [];

    public TimeSpan ProcessorTime
    {
        get
        {
            process.Refresh();
            return process.TotalProcessorTime;
        }
    }

    public long Memory
    {
        get
        {
            process.Refresh();
            return process.WorkingSet64;
        }
    }

    /// <param name="time">The time of the world's clock at the start.</param>
    public static async Task<WorldProcess> StartAsync(string data, DateTimeOffset time)
    {
        var process = Process.Start(new ProcessStartInfo(Environment.ProcessPath!,
            [Command, data, time.ToUnixTimeSeconds().ToString(CultureInfo.InvariantCulture)])
        {
            RedirectStandardOutput = true,
            RedirectStandardInput = true,
            // The same settings as those of ./run server.
            Environment =
            {
                ["DOTNET_gcServer"] = "1", ["DOTNET_GCDynamicAdaptationMode"] = "0", ["DOTNET_GCHeapCount"] = "4", ["DOTNET_GCgen0size"] = "2000000",
                ["DOTNET_GCGen0MaxBudget"] = "6400000", ["DOTNET_GCRetainVM"] = "1",
                ["DOTNET_GCLOHThreshold"] = "200000", ["DOTNET_ThreadPool_UnfairSemaphoreSpinLimit"] = "0", ["DOTNET_GCConserveMemory"] = "0",
            },
        })!;
        var address = await process.StandardOutput.ReadLineAsync() ?? throw new InvalidOperationException("The world did not start.");
        var world = new WorldProcess(process, address);
        _ = world.ReadFailuresAsync();
        return world;
    }

    /// <summary>Runs the server in the started process, until its input ends.</summary>
    public static async Task<int> ServeAsync(string data, string time)
    {
        var clock = new MovedClock(DateTimeOffset.FromUnixTimeSeconds(long.Parse(time, CultureInfo.InvariantCulture)) - DateTimeOffset.UtcNow);
        await using var server = await WorldServer.StartAsync(new() { Data = data, NewAccounts = int.MaxValue, Time = clock, LogFault = Report });
        Console.WriteLine(server.Address);
        new Thread(TellPauses) { IsBackground = true }.Start();
        await Console.In.ReadToEndAsync();
        return 0;

        void Report(string entry)
        {
            if (entry.Contains("failed", StringComparison.Ordinal) || entry.Contains("Exception", StringComparison.Ordinal))
                Console.WriteLine(entry.ReplaceLineEndings(" "));
        }
    }

    /// <summary>Ends the process at once, as a power cut would.</summary>
    public void Kill()
    {
        process.Kill();
        process.WaitForExit();
    }

    /// <summary>Lets the server complete its work, and waits until it has ended.</summary>
    public async Task EndAsync()
    {
        process.StandardInput.Close();
        await process.WaitForExitAsync();
    }

    public void Dispose()
    {
        if (!process.HasExited)
            Kill();
        process.Dispose();
    }

    private static void TellPauses()
    {
        for (var last = 0L; ; Thread.Sleep(10))
        {
            var collection = GC.GetGCMemoryInfo(GCKind.Any);
            if (collection.Index == last)
                continue;
            last = collection.Index;
            Console.WriteLine(string.Create(CultureInfo.InvariantCulture, $"{Pause}{collection.PauseDurations[0].TotalMilliseconds}"));
        }
    }

    private async Task ReadFailuresAsync()
    {
        while (await process.StandardOutput.ReadLineAsync() is { } line)
        {
            if (line.StartsWith(Pause, StringComparison.Ordinal))
            {
                lock (Pauses)
                    Pauses.Add(double.Parse(line[Pause.Length..], CultureInfo.InvariantCulture));
                continue;
            }
            lock (Failures)
                Failures.Add(line);
        }
    }

    private sealed class MovedClock(TimeSpan ahead) : TimeProvider
    {
        public override DateTimeOffset GetUtcNow() => System.GetUtcNow() + ahead;
    }
}
