using System.Text.Json;
using System.Text.RegularExpressions;
using Xunit;

namespace Nightlore.Tests;

/// <summary>Every story of the sample world can be played as it is written: its words are known, and whatever it names is there.</summary>
public sealed partial class StoryContentTests
{
    private static readonly string content = Engine.ContentFolder.Find();
    private static readonly string[] languages = ["ja", "ko", "zh-TW", "zh-CN"];

    [Fact]
    public void Every_line_has_an_id_and_stands_in_all_languages_with_the_same_marks()
    {
        var mistakes = new List<string>();
        var types = new Dictionary<string, (StoryValueType Type, string Story)>();
        foreach (var program in StoryFolder.FilesIn(content).Select(StoryCompiler.Read))
        {
            mistakes.AddRange(program.Lines.Values.Where(x => x.IsIdMissing).Select(x => $"{program.Name}({x.Row}): no id; './run studio stories' writes one"));
            foreach (var (name, value) in program.Variables.Where(x => DialogueVariableStorage.IsVariableCustomSavePrefix(x.Key)))
            {
                if (types.TryAdd(name, (value.Type, program.Name)) || types[name].Type == value.Type)
                    continue;
                mistakes.Add($"{program.Name}: {name} is a {value.Type}, but a {types[name].Type} in {types[name].Story}");
            }
            var english = program.Lines.ToDictionary(x => DialogueScriptLineProvider.TrimLinePrefix(x.Key)!, x => x.Value.Text);
            foreach (var language in languages)
            {
                var file = Path.Combine(content, "strings", $"{program.Name}_{language}.json");
                var other = File.Exists(file) ? JsonSerializer.Deserialize<Dictionary<string, string>>(File.ReadAllText(file))! : [];
                mistakes.AddRange(english.Keys.Except(other.Keys).Select(id => $"{program.Name}/{id} is missing in {language}"));
                mistakes.AddRange(other.Keys.Except(english.Keys).Select(id => $"{program.Name}/{id} is only there in {language}"));
                mistakes.AddRange(english.Keys.Intersect(other.Keys).Where(id => !Marks(english[id]).SequenceEqual(Marks(other[id]))).Select(id => $"{program.Name}/{id} has other marks in {language}"));
            }
        }
        Assert.True(mistakes.Count == 0, string.Join('\n', mistakes));

        static IEnumerable<string> Marks(string text) => Mark().Matches(text).Select(x => x.Value).Order();
    }

    [GeneratedRegex(@"\[[^\]]*\]|\{\d+\}")]
    private static partial Regex Mark();
}
