using Nightlore.App;
using Nightlore.Engine;

Options options;
try
{
    options = Options.Read(args);
}
catch (ArgumentException e)
{
    Console.Error.WriteLine($"{e.Message} ./run --help tells all.");
    return 2;
}
if (options.ShowsHelp)
{
    Console.WriteLine(Options.Help);
    return 0;
}

try
{
    return options.Mode switch
    {
        null => Session.Play(options),
        "gallery" => Session.ShowGallery(options),
        _ => Refuse($"There is no './run {options.Mode}'. ./run --help tells all."),
    };
}
catch (NoDisplayException e)
{
    return Refuse(e.Message);
}

static int Refuse(string reason)
{
    Console.Error.WriteLine(reason);
    return 2;
}
