/*
 * Compiles the story to learn which rows lack an id, then writes ids into those rows of the text
 * itself. New ids go on from the file's own: the commonest prefix, counted up from its highest
 * number.
 */
using System.Text.RegularExpressions;

namespace Nightlore;

/// <summary>Gives ids to lines and choices that have none. Existing ids never change: voices, translations and the log use them.</summary>
public static partial class StoryIds
{
    /// <returns>The text with all ids, and how many are new.</returns>
    public static (string Text, int Added) Complete(string text, string file)
    {
        var program = StoryCompiler.Compile(text, file);
        var missing = program.Lines.Values.Where(x => x.IsIdMissing).Select(x => x.Row).Order().ToArray();
        if (missing.Length == 0)
            return (text, 0);

        // Ids that don't end in a digit fail the match and have no say in the numbering.
        var known = program.Lines.Where(x => !x.Value.IsIdMissing).Select(x => Id().Match(DialogueScriptLineProvider.TrimLinePrefix(x.Key)!))
            .Where(x => x.Success).ToArray();
        var prefix = known.GroupBy(x => x.Groups["prefix"].Value).MaxBy(x => x.Count())?.Key
            ?? program.Name[..Math.Min(2, program.Name.Length)].ToLowerInvariant();
        // With wes01, wes07 and tom03, the prefix is wes and the next id wes08; gaps stay
        // unfilled.
        var last = known.Where(x => x.Groups["prefix"].Value == prefix).Select(x => int.Parse(x.Groups["number"].Value)).DefaultIfEmpty().Max();

        var ending = text.Contains("\r\n") ? "\r\n" : "\n";
        var lines = text.ReplaceLineEndings("\n").Split('\n');
        foreach (var row in missing)
        {
            // The id must stand before the comment, or the compiler would drop it along with the
            // comment.
            var comment = Comment().Match(lines[row - 1]);
            var said = comment.Success ? lines[row - 1][..comment.Index] : lines[row - 1];
            lines[row - 1] = $"{said.TrimEnd()} @{prefix}{++last:00}{comment.Value}";
        }
        return (string.Join(ending, lines), missing.Length);
    }

    [GeneratedRegex(@"^(?<prefix>.*?)(?<number>\d{1,6})$")]
    private static partial Regex Id();

    [GeneratedRegex(@"\s+//.*$")]
    private static partial Regex Comment();
}
