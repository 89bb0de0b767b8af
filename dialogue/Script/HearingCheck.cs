/*
 * Compares three sources for the neighbours' answers: the occasions in the talk file, the texts of
 * each language and the example phrases of each language. The string files found on disk determine
 * the languages, and the examples are expected under the same file names in the server's folder.
 * Answers are collected from all sources under common prefixed names, and each is then looked up
 * where it is needed. Results are produced lazily.
 */
using Duskmere;

namespace Nightlore;

/// <summary>Finds what neighbours couldn't understand or answer in one of the languages.</summary>
public static class HearingCheck
{
    private const string LinesFile = "data/Server/Talk.json";
    private const string Rule = "Help.";
    private const string Subject = "Answer.Named.";

    /// <param name="content">The content folder.</param>
    public static IEnumerable<string> FindIn(string content)
    {
        // Sorted by ordinal value, so that messages come in the same order on each machine.
        string[] files = [.. Directory.GetFiles(Path.Combine(content, "strings"), $"{NeighbourLine.Table}_*.json")
            .Select(static x => Path.GetFileName(x)).Order(StringComparer.Ordinal)];
        var lines = Read<Talk>(LinesFile)!.Lines;
        var written = files.ToDictionary(static x => $"strings/{x}", x => Read<Dictionary<string, string>>($"strings/{x}")!);
        // The part before the last dot names the occasion: 'Answer.Rain.2' belongs to
        // 'Answer.Rain'. If that has two Places, the text may use three, counting the writer's
        // own. Entries that belong to no occasion pass.
        foreach (var (file, entry, _) in written.SelectMany(static x => x.Value.Select(y => (File: x.Key, Entry: y.Key, Text: y.Value)))
            .Where(x => !IsFilled(x.Entry, x.Text, lines)))
        {
            yield return $"{file}: '{entry}' leaves a gap, since \"Places\" of its occasion in {LinesFile} don't fill all that it names";
        }
        var texts = written.ToDictionary(static x => x.Key, static x => x.Value.Keys.ToHashSet());
        // A missing file gives null, hence no answers, and so its language is listed below for
        // each answer.
        var heard = files.ToDictionary(static x => $"data/Server/{x}", x => Read<Examples>($"data/Server/{x}"));
        var examples = heard.ToDictionary(static x => x.Key, static x => AnswersIn(x.Value));
        var rules = texts.Values.SelectMany(static x => x).Where(IsRule);
        var subjects = lines.Keys.Where(static x => x.StartsWith(Subject, StringComparison.Ordinal));
        // Looks at files that exist; a missing one is null and doesn't match.
        foreach (var (file, _) in heard.Where(static x => x.Value is { Grave: not { Count: > 0 } }))
            yield return $"{file}: neighbours may joke about a funeral, since 'Grave' has no words";
        // Union drops duplicates, so an answer known from several languages is reported once.
        foreach (var answer in examples.Values.SelectMany(static x => x).Union(rules).Union(subjects))
        {
            // A rule is told by a text of its own and needs no occasion in the talk file.
            if (!IsRule(answer) && !lines.ContainsKey(answer))
                yield return $"{LinesFile}: players write about '{answer}', and nobody has a line for it";
            if (IsRule(answer) && Without(answer, texts) is { Length: > 0 } untold)
                yield return $"The rule '{answer}' has no text in {untold}";
            if (Without(answer, examples) is { Length: > 0 } unheard)
                yield return $"Nobody understands when to say '{answer}': there are no {(answer.StartsWith(Subject, StringComparison.Ordinal) ? "words" : "examples")} in {unheard}";
        }

        // Returns null for a missing file instead of failing.
        T? Read<T>(string file) => File.Exists(Path.Combine(content, file)) ? ContentFile.Read<T>(file, SpreadFile.Read(Path.Combine(content, file))) : default;
    }

    /// <summary>The first place is filled by how the neighbour writes.</summary>
    private static bool IsFilled(string entry, string text, Dictionary<string, Occasion> lines) =>
        !lines.TryGetValue(entry[..Math.Max(0, entry.LastIndexOf('.'))], out var occasion) || NeighbourLine.IsFilled(text, 1 + (occasion.Places?.Count ?? 0));

    private static bool IsRule(string answer) => answer.StartsWith(Rule, StringComparison.Ordinal);

    /// <summary>
    /// Lists the files that lack the answer; an empty result means that none does.
    /// </summary>
    private static string Without(string answer, Dictionary<string, HashSet<string>> files) =>
        string.Join(", ", files.Where(x => !x.Value.Contains(answer)).Select(static x => x.Key));

    /// <summary>What answers the examples of one language.</summary>
    private static HashSet<string> AnswersIn(Examples? examples) =>
        [.. With("Answer.", examples?.Hears), .. With(Rule, examples?.Help), .. With(Subject, examples?.Named)];

    /// <summary>
    /// A key with an empty list counts as absent. 'Rain' under Hears becomes 'Answer.Rain', and
    /// under Named 'Answer.Named.Rain'.
    /// </summary>
    private static IEnumerable<string> With(string kind, Dictionary<string, List<string>>? examples) =>
        (examples ?? []).Where(static x => x.Value.Count > 0).Select(x => kind + x.Key);

    private sealed record Talk(Dictionary<string, Occasion> Lines);

    /// <summary>
    /// Missing Places count as none.
    /// </summary>
    private sealed record Occasion(List<string>? Places);

    private sealed record Examples(
        Dictionary<string, List<string>>? Hears, Dictionary<string, List<string>>? Help, Dictionary<string, List<string>>? Named, List<string>? Grave);
}
