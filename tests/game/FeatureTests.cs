using System.Text.RegularExpressions;
using Xunit;

namespace Nightlore.Tests;

/// <summary>Keeps features apart: a table lists which feature uses the classes of which others.</summary>
public sealed partial class FeatureTests
{
    private const string Table = "docs/features.md";

    [Fact]
    public void A_feature_knows_only_those_whom_its_line_names()
    {
        var project = Path.GetDirectoryName(Engine.ContentFolder.Find())!;
        var features = Directory.GetDirectories(Path.Combine(project, "game")).ToDictionary(static x => Path.GetFileName(x), static x =>
            string.Join('\n',
                Directory.EnumerateFiles(x, "*.cs", SearchOption.AllDirectories).Select(static file => NoCode().Replace(File.ReadAllText(file), ""))));
        var types = features.SelectMany(static x =>
            Types().Matches(x.Value).Select(type => (Name: type.Groups["name"].Value, Feature: x.Key, IsNested: type.Groups["nested"].Length > 0))).ToArray();
        var own = types.ToLookup(static x => x.Feature, static x => x.Name);
        var homes = types.Where(static x => !x.IsNested).DistinctBy(static x => x.Name).ToDictionary(static x => x.Name, static x => x.Feature);
        var written = File.ReadLines(Path.Combine(project, Table)).Select(static x => x.Split('|', StringSplitOptions.TrimEntries))
            .Where(static x => x.Length == 4)
            .ToDictionary(static x => x[1], static x => x[2].Split(", "));
        var news = features.SelectMany(x => Names().Matches(x.Value).Select(static name => name.Value).Distinct()
            .Where(name => !own[x.Key].Contains(name) && homes.TryGetValue(name, out var home) && !written.GetValueOrDefault(x.Key, []).Contains(home))
            .Select(name => $"{x.Key} knows {name} of {homes[name]}")).ToArray();
        Assert.True(news.Length == 0,
            $"Open a screen by its route, send a message, or move to services/ what both need. If it has to be, add it to {Table}:\n{string.Join('\n', news)}");
    }

    [GeneratedRegex(@"//.*|""(\\.|[^""\\\n])*""")]
    private static partial Regex NoCode();

    [GeneratedRegex(@"^(?<nested> *)(?:(?:public|internal|private|protected|sealed|abstract|static|partial|readonly) )+(?:class|interface|enum|record struct|record|struct) (?<name>\w+)", RegexOptions.Multiline)]
    private static partial Regex Types();

    /// <summary>Matches names of types, but no members of other types, no methods and no properties.</summary>
    [GeneratedRegex(@"(?<=\bnew |: )[A-Z]\w+|(?<![\w.])[A-Z]\w+\b(?!\(| \{ get)")]
    private static partial Regex Names();
}
