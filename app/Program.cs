using Nightlore;
using Nightlore.App;
using Nightlore.Engine;
using Nightlore.Server;

CallersConsole.Join();
if (args is ["server", .. var rest])
    return ServerCommand.Run(rest);

Options options;
try
{
    options = Options.Read(args);
}
catch (ArgumentException e)
{
    Console.Error.WriteLine($"{e.Message} {Options.Command} --help tells all.");
    return 2;
}
if (options.ShowsHelp)
{
    Console.WriteLine(Options.Help);
    return 0;
}

if (options.ListsStrings)
    return ListStrings();

try
{
    return options.Mode switch
    {
        null => Session.Play(options),
        "gallery" => Session.ShowGallery(options),
        "check" => Check(),
        _ => Refuse($"There is no '{Options.Command} {options.Mode}'. {Options.Command} --help tells all."),
    };
}
catch (Exception e) when (e is NoDisplayException or FolderInUseException or TemplateException or StoryScriptException)
{
    return Refuse(e.Message);
}
catch (Exception e) when (MissingLibrary.Find(e) is { } library)
{
    return Refuse($"{library} is missing on this machine. Debian and Ubuntu have it in the package {MissingLibrary.PackageOf(library)}.");
}

static int Refuse(string reason)
{
    Console.Error.WriteLine(reason);
    return 2;
}

static int Check()
{
    // Logged errors are listed among the mistakes.
    Log.MinTerminalLevel = LogLevel.Exception;
    using var host = new Host();
    var mistakes = ContentCheck.Run(host, out var bindings);
    foreach (var mistake in mistakes)
        Console.WriteLine(mistake);
    Console.WriteLine($"{mistakes.Count} {(mistakes.Count == 1 ? "mistake" : "mistakes")}; {bindings} bindings followed");
    return mistakes.Count == 0 ? 0 : 1;
}

static int ListStrings()
{
    using var host = new Host();
    ContentFolder.Use(host, ContentFolder.Find());
    var gaps = StringTableGaps.Find(host.Part<StringTables>(), StoryFolder.TextsIn(ContentFolder.Find())).ToArray();
    foreach (var gap in gaps)
        Console.WriteLine(gap);
    if (gaps.Any(static x => x.Contains("/~")))
        Console.WriteLine("Lines with ~ and a number have no id yet: ./run studio stories gives them one.");
    Console.WriteLine($"{gaps.Length} {(gaps.Length == 1 ? "text is" : "texts are")} missing in a language");
    return gaps.Length == 0 ? 0 : 1;
}
