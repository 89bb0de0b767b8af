using System.Text.Json;
using System.Text.RegularExpressions;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

/// <summary>Reads stories row by row and finds pictures that contradict the text. Of two branches, the later one counts.</summary>
public sealed partial class StoryPictureTests
{
    private static readonly string content = ContentFolder.Find();

    /// <summary>The backgrounds that fit each title. Those that aren't listed are close-ups, which may be in any place.</summary>
    private static readonly Dictionary<string, string> titles = new()
    {
        ["The academy"] = "academy academydark academydusk academylate",
        ["The bell tower"] = "belfry bellleft bellright",
        ["The canal"] = "canal canallow underbridge underbridgeopen",
        ["Cellar door"] = "cellardoor",
        ["The cellar"] = "boiler",
        ["Bed 412"] = "dormitory underbed",
        ["Common room"] = "commonroom commonroomcold fireside",
        ["The dining hall"] = "refectory",
        ["East corridor"] = "corridor greendoor",
        ["The greenhouse"] = "greenhouse potqueue",
        ["The harbour"] =
            "gathering gatheringlit harbour harbour12 harbour17 harbour31 harbour33dawn harbour36 harbourdark harbourdawn harbourdry harbourdusk harbourlow highwater pipe procession shore steps10dawn steps17 steps26 steps31 steps41",
        ["The lake"] = "fog",
        ["The library"] = "library",
        ["The lighthouse"] = "lighthouse lighthousehere",
        ["The observatory"] = "observatory observatorytipped moons",
        ["The quiet hill"] = "hill",
        ["The room"] = "sealedroom",
        ["The rooftops"] = "nextroof rooftops",
        ["The staircase"] = "staircase",
        ["The sunken street"] = "gatesopen gatesshut lakefloor lakefloorbare",
        ["The watch house"] = "watchhouse",
    };

    [Fact]
    public void A_title_names_the_place_that_is_seen()
    {
        var texts = Directory.GetFiles(Path.Combine(content, "strings"), "UI.*_en.json")
            .SelectMany(static x => JsonSerializer.Deserialize<Dictionary<string, string>>(File.ReadAllText(x))!).ToDictionary();
        var places = titles.SelectMany(static x => x.Value.Split(' ').Select(place => (place, x.Key))).ToDictionary();
        var mistakes = new List<string>();
        foreach (var file in StoryFolder.FilesIn(content))
        {
            string? title = null, place = null;
            foreach (var row in File.ReadLines(file).Select(static x => x.Trim()))
            {
                if (row.Split(' ') is [">", "UILAYER", var layer, ..])
                    title = row.Contains("HIDE") ? null : texts["StoryPlace" + layer];
                else if (row.Split(' ') is [">", "BACKGROUND", var name, ..])
                    place = places.GetValueOrDefault(name);
                else if (LineId().IsMatch(row) && title is not null && place is not null && title != place && (title, place) is not ("The quay", "The harbour"))
                    mistakes.Add($"{Path.GetFileName(file)}: '{title}' stands over '{place}' at {row}");
            }
        }
        Assert.True(mistakes.Count == 0, string.Join('\n', mistakes));
    }

    [Fact]
    public void Nobody_stands_there_twice()
    {
        var mistakes = new List<string>();
        foreach (var file in StoryFolder.FilesIn(content))
        {
            // The character behind each name on the stage. A small figure counts as the same character.
            var stage = new Dictionary<string, string>();
            // Each branch begins with the characters who were there before the first one, found by its indent.
            var before = new Dictionary<int, Dictionary<string, string>>();
            foreach (var line in File.ReadLines(file))
            {
                var row = line.Trim();
                var indent = line.Length - line.TrimStart().Length;
                if (row.StartsWith("if ", StringComparison.Ordinal))
                    before[indent] = new(stage);
                else if (row.StartsWith("else", StringComparison.Ordinal))
                    stage = new(before[indent]);
                else if (row.StartsWith("> CLEAR all", StringComparison.Ordinal))
                    stage.Clear();
                else if (Leaving().Match(row) is { Success: true } leaving)
                    stage.Remove(leaving.Groups["who"].Value);
                else if (Coming().Match(row) is { Success: true } coming)
                    stage[coming.Groups["who"].Value] = SmallPerson().Match(row) is { Success: true } small
                        ? small.Groups[1].Value
                        : coming.Groups["who"].Value;
                mistakes.AddRange(stage.Values.GroupBy(static x => x).Where(static x => x.Count() > 1)
                    .Select(x => $"{Path.GetFileName(file)}: {x.Key} at {row}"));
            }
        }
        Assert.True(mistakes.Count == 0, string.Join('\n', mistakes));
    }

    [GeneratedRegex(@" @\w+$")]
    private static partial Regex LineId();

    [GeneratedRegex(@"^> (CLEAR (?<who>\S+)|ACTOR (?<who>\S+) .*POS=\w*hide|MOVE (?<who>\S+) \w+?-?(9|1\d))")]
    private static partial Regex Leaving();

    [GeneratedRegex(@"^(> ACTOR (?<who>\S+)|(?<who>[A-Z][a-z]{2}):) ")]
    private static partial Regex Coming();

    [GeneratedRegex(@"@SmallChar([A-Z][a-z]{2})")]
    private static partial Regex SmallPerson();
}
