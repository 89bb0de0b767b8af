namespace Nightlore;

/// <summary>Which commands a story can also call by another word.</summary>
internal sealed class CommandAliases
{
    private readonly Dictionary<string, List<string>> commands = new(StringComparer.OrdinalIgnoreCase);

    public void Add(IStoryCommandKey key)
    {
        foreach (var alias in (key as IStoryCommandAlias)?.Aliases ?? [])
        {
            if (!commands.TryGetValue(alias, out var names))
                commands.Add(alias, names = []);
            if (!names.Contains(key.CommandName, StringComparer.OrdinalIgnoreCase))
                names.Add(key.CommandName);
        }
    }

    /// <returns>The names of the commands behind the word, in the order in which they were added.</returns>
    public string[] CommandsBehind(string word) => commands.TryGetValue(word, out var names) ? [.. names] : [];
}
