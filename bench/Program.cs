using System.Reflection;

// `battle` and `sheet` are commands of their own; everything else names figures to print, or prints them all.
return args.FirstOrDefault() switch
{
    "battle" => RunCommand("BattleCommand", args[1..]),
    "sheet" => RunCommand("CharacterSheet", args[1..]),
    var name => PrintFigures(name),
};

static int RunCommand(string type, string[] rest) =>
    Find(type) is { } run ? run.Invoke(null, [rest]) as int? ?? 0 : throw new InvalidOperationException($"{type} is not built.");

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

static MethodInfo? Find(string type) => Assembly.GetExecutingAssembly().GetTypes().FirstOrDefault(x => x.Name == type)?.GetMethod("Run");
