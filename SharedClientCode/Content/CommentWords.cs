namespace Duskmere;

/// <summary>
/// Words that comments show as asterisks, in the order of the search. They are in CommentWords.txt, one on each line.
/// </summary>
public static class CommentWords
{
    private const string StaffBegins = "# Those who pose";

    /// <summary>The words that insult. Those who pose as the game's staff follow in the file.</summary>
    public static List<string> Insults { get; } = [];

    public static List<string> All { get; } = Read();

    private static List<string> Read()
    {
        using var reader = new StreamReader(typeof(CommentWords).Assembly.GetManifestResourceStream("CommentWords.txt")!);
        var lines = reader.ReadToEnd().Split(['\r', '\n'], StringSplitOptions.RemoveEmptyEntries);
        Insults.AddRange(lines.TakeWhile(static x => !x.StartsWith(StaffBegins, StringComparison.Ordinal)).Where(static x => x[0] != '#'));
        return [.. lines.Where(static x => x[0] != '#')];
    }
}
