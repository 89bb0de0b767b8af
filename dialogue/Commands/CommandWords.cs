using Nightlore.Engine;

namespace Nightlore;

/// <summary>Finds words behind a command that it doesn't know, because the command itself would ignore them silently.</summary>
internal static class CommandWords
{
    private const string AnyName = "*";

    /// <returns>Each with the words that could be meant.</returns>
    public static IEnumerable<(string? Name, IEnumerable<string> Known)> FindUnknown(DialogueCommand command, StoryCommandKeyBase key)
    {
        if (key.WordsBehind(command) is not { } list)
            return [];
        var known = list.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        string[] plain = [.. known.Where(static x => x[^1] != '=' && x != AnyName)];
        string[] withValue = [.. known.Where(static x => x[^1] == '=').Select(static x => x[..^1])];

        var unknown = command.Args.Where(x => x.HasKey && !Array.Exists(withValue, word => IsWord(x.Key!, word)))
            .Select(x => (x.Key, (IEnumerable<string>)[.. withValue.Select(static y => y.TrimEnd('*'))])).ToList();
        var names = command.Args.Where(x => !x.HasKey && !CommandArgs.TryParseFloat(x.Value, out _) && !Array.Exists(plain, x.EqualsValue))
            .Select(static x => x.Value!).ToList();
        // Of several that could be the one too many, it is the one that looks like a word.
        for (var most = known.Count(static x => x == AnyName); names.Count > most;)
        {
            var strange = names.FindLast(x => NearMiss.Hint(x, plain).Length > 0) ?? names[^1];
            names.Remove(strange);
            unknown.Add((strange, plain));
        }
        return unknown;
    }

    private static bool IsWord(string key, string word) =>
        word[^1] == '*' ? key.StartsWith(word[..^1], StringComparison.OrdinalIgnoreCase) : key.Equals(word, StringComparison.OrdinalIgnoreCase);
}
