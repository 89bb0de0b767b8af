/*
 * Tests a row, or the text of a choice, against patterns of likely mistakes and returns advice for
 * the first that fits, or null. Each pattern is narrow, because a hit tells the writer that
 * ordinary text is wrong. Find goes from settings through block ends and speakers to jumps, and
 * shares the last test with FindInOption.
 */
using System.Text.RegularExpressions;

namespace Nightlore;

/// <summary>Rows that look like a misspelt command or header, and would otherwise be shown to the player.</summary>
internal static partial class StorySlips
{
    /// <returns>How it is written, or none.</returns>
    public static string? Find(StoryRow row)
    {
        var text = row.Text;
        // Indexing is safe from empty text, since StoryRow.Read keeps no blank rows.
        if (text[0] is '>' or '-' or ':')
            return null;
        if (Setting().Match(text) is { Success: true } setting)
        {
            var (variable, sign, value) = (setting.Groups["name"].Value, setting.Groups["sign"].Value, setting.Groups["value"].Value);
            // Comes before the check for $, so 'set x += 2' gets both put right at once: 'set $x =
            // $x + 2'.
            if (sign.Length > 0)
                return $"write 'set ${variable} = ${variable} {sign} {value}'";
            if (!setting.Groups["dollar"].Success)
                return $"a variable begins with $: '{setting.Groups["word"].Value} ${variable} = {value}'";
        }
        if (!row.HasId && End().IsMatch(text))
            return $"take '{text}' away: what belongs to an 'if' or a choice stands further in, and ends by itself";
        if (!row.HasId && ElseIf().IsMatch(text))
            return "write 'else if'";
        // Only known speakers count; other words with a tight colon stay text.
        if (Tight().Match(text) is { Success: true } tight && StorySpeakers.IsKnown(tight.Groups["name"].Value))
            return $"a blank belongs behind the colon: '{tight.Value} '";
        if (MarkedSpeaker().Match(text) is { Success: true } marked && StorySpeakers.IsKnown(marked.Groups["name"].Value))
            return $"marks belong to the text: '{marked.Groups["name"].Value}: {marked.Groups["mark"].Value}...'";
        return FindJump(text);
    }

    public static string? FindInOption(string text) =>
        BareCondition().IsMatch(text) ? "a condition is written '(if $x > 3)'" : FindJump(text);

    private static string? FindJump(string text) =>
        Jump().Match(text) is { Success: true } jump
            ? $"'{jump.Value.Trim()}' belongs into a row of its own; below a choice, further in than the choice" : null;

    [GeneratedRegex(@"^(?<word>set|declare)\s+(?<dollar>\$)?(?<name>[A-Za-z_][A-Za-z0-9_.]*)\s*(?<sign>[-+*/])?=\s*(?<value>[^=].*)$")]
    private static partial Regex Setting();

    [GeneratedRegex("^end ?(if)?$", RegexOptions.IgnoreCase)]
    private static partial Regex End();

    [GeneratedRegex(@"^(elseif|elif)\s", RegexOptions.IgnoreCase)]
    private static partial Regex ElseIf();

    [GeneratedRegex(@"^(?<name>[A-Za-z0-9]+)( \(off\))?:(?=\S)")]
    private static partial Regex Tight();

    [GeneratedRegex(@"^(?<name>[A-Za-z0-9]+)\s*(?<mark>\[[^\]]*\])\s*:")]
    private static partial Regex MarkedSpeaker();

    /// <summary>
    /// Hits '($x &gt; 3)' but not '(if $x &gt; 3)'; without a $ inside, brackets are plain text.
    /// </summary>
    [GeneratedRegex(@"^\((?!\s*if\s)[^)]*\$")]
    private static partial Regex BareCondition();

    [GeneratedRegex(@"\s->\s*[A-Za-z0-9_]+\s*(?=$|\s@)")]
    private static partial Regex Jump();
}
