namespace Duskmere;

/// <summary>
/// Words that comments show as asterisks, in the order of the search. They are in CommentWords.txt, one on each line.
/// </summary>
public static class CommentWords
{
    public static List<string> All { get; } = Read();

    private static List<string> Read()
    {
        using var reader = new StreamReader(typeof(CommentWords).Assembly.GetManifestResourceStream("CommentWords.txt")!);
        return [.. reader.ReadToEnd().Split(['\r', '\n'], StringSplitOptions.RemoveEmptyEntries).Where(static x => x[0] != '#')];
    }
}
