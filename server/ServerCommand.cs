using System.Data.Common;
using System.Globalization;
using System.Runtime.InteropServices;

namespace Nightlore.Server;

/// <summary>The world server alone, for several games to meet in: server --port N --data FOLDER.</summary>
public static class ServerCommand
{
    private const int DefaultPort = 5080;
    private const string Repair = "--repair";

    private static string DefaultData => Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData), "Nightlore", "world");

    public static int Run(string[] args)
    {
        // Each request is logged to a terminal only: thousands a second would fill a disk.
        var options = new ServerOptions { Port = DefaultPort, Data = DefaultData, Log = Console.IsOutputRedirected ? ServerOptions.Nobody : Print, LogFault = Print };
        if (args.Contains(Repair))
            (options, args) = (options with { Repairs = true }, [.. args.Where(x => x != Repair)]);
        for (var i = 0; i < args.Length; i += 2)
        {
            if (i + 1 == args.Length || Apply(options, args[i], args[i + 1]) is not { } changed)
            {
                Console.Error.WriteLine($"'{args[i]}' can't be understood. The server takes --port N, --data FOLDER and --repair.");
                return 2;
            }
            options = changed;
        }
        try
        {
            return RunAsync(options).GetAwaiter().GetResult();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or DbException)
        {
            Console.Error.WriteLine($"The server can't start with --port {options.Port} --data {options.Data}: {e.Message}");
            return 2;
        }
    }

    private static void Print(string entry) => Console.WriteLine($"{TimeProvider.System.GetLocalNow():HH:mm:ss} {entry}");

    private static ServerOptions? Apply(ServerOptions options, string name, string value) => name switch
    {
        "--port" when int.TryParse(value, CultureInfo.InvariantCulture, out var port) && port is >= 0 and <= 65535 => options with { Port = port },
        "--data" => options with { Data = value },
        _ => null,
    };

    private static async Task<int> RunAsync(ServerOptions options)
    {
        var ended = new TaskCompletionSource();
        using var interrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, End);
        using var terminate = PosixSignalRegistration.Create(PosixSignal.SIGTERM, End);
        await using var server = await WorldServer.StartAsync(options);
        Console.WriteLine($"ready {server.Address}");
        await ended.Task;
        return 0;

        void End(PosixSignalContext signal)
        {
            signal.Cancel = true;
            ended.TrySetResult();
        }
    }
}
