using System.Globalization;
using Nightlore.Engine;

namespace Nightlore.App;

/// <summary>Options of the command line.</summary>
public sealed record Options
{
    /// <summary>Lines of the help that begin with these are left out where the script `run` isn't used.</summary>
    private static readonly string[] scripted = ["./run battle", "./run bench", "./run studio"];

    /// <summary>The command that starts the game here: "nightlore" in a published folder, otherwise the script `run`, or dotnet on Windows.</summary>
    public static string Command { get; } = Directory.Exists(Path.Combine(AppContext.BaseDirectory, "content")) ? "nightlore"
        : OperatingSystem.IsWindows() ? "dotnet run --project app --" : "./run";

    /// <summary>The text of --help. `run` prints the same file without a build.</summary>
    public static string Help
    {
        get
        {
            using var file = new StreamReader(typeof(Options).Assembly.GetManifestResourceStream("help.txt")!);
            var text = file.ReadToEnd().TrimEnd();
            return Command == "./run" ? text : string.Join('\n',
                text.Split('\n').Where(x => !Array.Exists(scripted, x.StartsWith)).Select(static x => x.Replace("./run", Command, StringComparison.Ordinal)));
        }
    }

    public string? Mode { get; private set; }
    public string? Name { get; private set; }

    /// <summary>Arguments for a page of the gallery.</summary>
    public string[] Words { get; private set; } = [];
    public (int Width, int Height)? Size { get; private set; }
    public bool FullScreen { get; private set; }
    public bool Logs { get; private set; }
    public bool Offscreen { get; private set; }
    public RenderBackend Painting { get; private set; }
    public bool RepaintsAll { get; private set; }
    public string? Screenshot { get; private set; }
    public double After { get; private set; } = 3;
    public string? Data { get; private set; }
    public bool Repairs { get; private set; }
    public Uri? Server { get; private set; }
    public bool ShowsHelp { get; private set; }
    public bool ListsStrings { get; private set; }

    /// <exception cref="ArgumentException">An option is unknown. The message names it.</exception>
    public static Options Read(string[] arguments)
    {
        var options = new Options();
        var queue = new Queue<string>(arguments);
        while (queue.TryDequeue(out var argument))
        {
            string Next() => queue.TryDequeue(out var value) ? value : throw new ArgumentException($"{argument} needs a value.");
            switch (argument)
            {
                case "--help" or "-h": options.ShowsHelp = true; break;
                case "--strings": options.ListsStrings = true; break;
                case "--size": options.Size = ReadSize(Next()); break;
                case "--fullscreen": options.FullScreen = true; break;
                case "--log": options.Logs = true; break;
                case "--offscreen": options.Offscreen = true; break;
                case "--paint": options.Painting = ReadPainting(Next()); break;
                case "--repaint": options.RepaintsAll = true; break;
                case "--screenshot": options.Screenshot = Next(); break;
                case "--after": options.After = ReadNumber(argument, Next()); break;
                case "--repair": options.Repairs = true; break;
                case "--data": options.Data = Next(); break;
                case "--server": options.Server = ReadAddress(Next()); break;
                case var option when option.StartsWith('-'): throw new ArgumentException($"There is no option {option}.");
                case var word when options.Mode is null: options.Mode = word; break;
                case var word when options.Name is null: options.Name = word; break;
                case var word when options.Mode == "gallery": options.Words = [.. options.Words, word]; break;
                case var word: throw new ArgumentException($"'{word}' is one word too many.");
            }
        }
        return options;
    }

    private static (int, int) ReadSize(string text) =>
        text.Split('x') is [var width, var height] && int.TryParse(width, out var x) && int.TryParse(height, out var y) && x > 0 && y > 0
            ? (x, y)
            : throw new ArgumentException($"A size looks like 540x1170, not '{text}'.");

    private static Uri ReadAddress(string text) =>
        Uri.TryCreate(text, UriKind.Absolute, out var address) && address.Scheme is "http" or "https"
            ? address
            : throw new ArgumentException($"An address looks like http://127.0.0.1:5080/, not '{text}'.");

    private static RenderBackend ReadPainting(string text) => text switch
    {
        "opengl" => RenderBackend.OpenGl,
        "memory" => RenderBackend.Memory,
        _ => throw new ArgumentException($"--paint takes opengl or memory, not '{text}'."),
    };

    private static double ReadNumber(string option, string text) =>
        double.TryParse(text, CultureInfo.InvariantCulture, out var number) && number >= 0
            ? number
            : throw new ArgumentException($"{option} needs a number, not '{text}'.");
}
