using System.Reflection;
using Nightlore.Bench;

// `fight` and `sheet` are separate commands. Any other argument names the figures to print. Without one, all are printed.
return args switch
{
    ["fight", .. var rest] => BattleCommand.Run(rest),
    ["sheet", .. var rest] => CharacterSheet.Run(rest),
    [WorldProcess.Command, var data, var time] => await WorldProcess.ServeAsync(data, time),
    _ => PrintFigures(args.FirstOrDefault()),
};

static int PrintFigures(string? name)
{
    var all = Assembly.GetExecutingAssembly().GetTypes().Where(x => x.Name.EndsWith("Figures")).OrderBy(x => x.Name).ToArray();
    var chosen = all.Where(x => name is null || x.Name.StartsWith(name, StringComparison.OrdinalIgnoreCase)).ToArray();
    if (chosen.Length == 0)
    {
        Console.Error.WriteLine($"There are figures of: {string.Join(", ", all.Select(x => x.Name[..^7].ToLowerInvariant()))}");
        return 2;
    }
    foreach (var figures in chosen)
    {
        Console.WriteLine($"\n{figures.Name[..^7]}");
        figures.GetMethod("Run")!.Invoke(null, null);
    }
    return 0;
}
