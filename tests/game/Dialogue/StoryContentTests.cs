using System.Text.Json;
using System.Text.RegularExpressions;
using Autofac;
using Duskmere;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

/// <summary>Every story of the sample world can be played as it is written: its commands are known, and everything that it names exists.</summary>
public sealed partial class StoryContentTests
{
    private static readonly string content = Engine.ContentFolder.Find();
    private static readonly string[] languages = ["ja", "ko", "zh-TW", "zh-CN"];

    /// <summary>The English text of a story is in its script, not in a table.</summary>
    [Fact]
    public void Every_text_of_the_game_exists_in_all_languages()
    {
        using var host = new Host();
        Engine.ContentFolder.Use(host, content);
        Assert.Empty(StringTableGaps.Find(host.Part<StringTables>(), StoryFolder.TextsIn(content)));
    }

    [Fact]
    public void Every_command_is_known_and_leads_to_something()
    {
        using var host = new Host();
        Engine.ContentFolder.Use(host, content);
        using var check = new StoryCheck(host);
        Assert.Empty(check.FindInAll());
    }

    /// <summary>While a story plays, most of these mistakes would be ignored without a message.</summary>
    [Theory]
    [InlineData("> BACKGRUND harbour", "begins with no command, did you mean 'BACKGROUND'?")]
    [InlineData("> ACTOR Wess POS=Left", "names 'Wess', which nobody knows")]
    [InlineData("> ACTOR Wes EXPRESION=smile", "names 'EXPRESION', which nobody knows, did you mean 'EXPRESSION'?")]
    [InlineData("> ACTOR Wes EXPRESSION=smile:0.5:smyle", "names 'smyle', which nobody knows, did you mean 'smile'?")]
    [InlineData("> ACTOR Wes ANIMATION=nod:0.5:sihg", "names 'sihg', which nobody knows, did you mean 'sigh'?")]
    [InlineData("> ACTOR Wes POS=Lefft-0.5@0.9", "names 'Lefft', which nobody knows, did you mean 'Left'?")]
    [InlineData("> MOVE Doll OFFSCREEN Rigth 2", "names 'Rigth', which nobody knows, did you mean 'Right'?")]
    [InlineData("> SCREEN NOISE bot 1 2", "names 'bot', which nobody knows, did you mean 'boat'?")]
    [InlineData("> SCREEN SHAKE Bigg FORCE=2", "names 'Bigg', which nobody knows, did you mean 'Big'?")]
    [InlineData("> CAMERA_SELECT Nera", "names 'Nera', which nobody knows, did you mean 'Near'?")]
    [InlineData("> SCREEN FADEIM TIME=0.6", "names 'FADEIM', which nobody knows, did you mean 'FADEIN'?")]
    [InlineData("> SCREEN FADEIN TIME=0.6\n> SFX Bell\n> WAIT 0.4\n> BACKGROUND canal", "isn't over when the story goes on")]
    [InlineData("> SFX Bell LOUP IN=1", "names 'LOUP', which nobody knows, did you mean 'LOOP'?")]
    [InlineData("> BGM Home FAIDE=2", "names 'FAIDE', which nobody knows, did you mean 'FADE'?")]
    [InlineData("> TEXT Hied 6", "names 'Hied', which nobody knows, did you mean 'Hide'?")]
    [InlineData("> MOVE Wes Right 1.5 InOutSin", "names 'InOutSin', which nobody knows, did you mean 'InOutSine'?")]
    [InlineData("BACKGROUND canal @a1", "is a command, and would be read out; write '> BACKGROUND canal'")]
    [InlineData("Press it. #pres @a1", "no text has the tag '#pres', did you mean 'press'?")]
    [InlineData("> TEXT STYLE=Titel", "names 'Titel', which nobody knows, did you mean 'Title'?")]
    [InlineData("Wes: [e=smyle]Good evening.", "no face knows the expression 'smyle', did you mean 'smile'?")]
    public void Whoever_writes_a_story_is_told_what_it_gets_wrong_and_where(string row, string mistake)
    {
        using var host = new Host();
        Engine.ContentFolder.Use(host, content);
        using var check = new StoryCheck(host);
        // Correct rows cause no message: names that a story defines itself, and words in any case.
        const string right = """
            == Start
            > ACTOR Doll AS=Wes ANIMATION[Gaze]=left POS=right-0.5@0.9clear
            > ACTOR Doll POS=closeuphide
            > SCREEN NOISE CLEAR
            > SCREEN SHAKE quake FORCE=2
            > SCREEN SHAKE Quake CLEAR
            > CAMERA Near Zoom=2
            > CAMERA_SELECT Near
            > CAMERA_SELECT Default
            > TEXT STYLE=letter
            > TEXT STYLE=default
            """;
        var program = StoryCompiler.Compile($"{right}\n{row}", "Tried.story");
        var found = Assert.Single(check.Find(program));
        Assert.Equal(12, found.Row);
        Assert.Contains(mistake, found.Message);
    }

    [Fact]
    public void A_choice_is_refused_where_nobody_can_choose()
    {
        using var host = new Host();
        Engine.ContentFolder.Use(host, content);
        using var check = new StoryCheck(host);
        var found = Assert.Single(check.Find(StoryCompiler.Compile("== Start\n: Preset TutorialPreset\nThis way? @a1\n* No. @a2", "Tried.story")));
        Assert.Equal((4, "'No.' is a choice, and nobody can choose on the screen 'TutorialEvent'"), (found.Row, found.Message));
    }

    [Fact]
    public void A_row_that_cant_be_read_hides_no_other_mistake()
    {
        using var host = new Host();
        Engine.ContentFolder.Use(host, content);
        using var check = new StoryCheck(host);
        var file = Path.Combine(Directory.CreateDirectory(host.Part<DataFolder>().Path).FullName, "Tried.story");
        File.WriteAllText(file, """
            == Start
            set Cups = 1
            > ACTOR Wes EXPRESION=smile
            Good evening. @a1
            BACKGROUND canal @a2
            -> Nowhere
            * [e=laugh
            """);

        var (program, mistakes) = check.Read(file);
        Assert.Null(program);
        Assert.Equal([(2, 1), (3, 13), (5, 1), (6, 4), (7, 3)], mistakes.Select(static x => (x.Row, x.Column)));
    }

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
                // Several short stories may share a table.
                var tables = program.FindNode(StoryProgram.StartNode)!.Headers[StoryEventHeaderKeys.Localization].Where(x => x != "Monsters");
                var own = Table(program.Name, language);
                var other = tables.SelectMany(x => Table(x, language)).ToDictionary();
                mistakes.AddRange(english.Keys.Except(other.Keys).Select(id => $"{program.Name}/{id} is missing in {language}"));
                mistakes.AddRange(own.Keys.Except(english.Keys).Select(id => $"{program.Name}/{id} is only there in {language}"));
                mistakes.AddRange(english.Keys.Intersect(other.Keys).Where(id => !Marks(english[id]).SequenceEqual(Marks(other[id])))
                    .Select(id => $"{program.Name}/{id} has other marks in {language}"));
            }
        }
        Assert.True(mistakes.Count == 0, string.Join('\n', mistakes));

        static Dictionary<string, string> Table(string name, string language)
        {
            var file = Path.Combine(content, "strings", $"{name}_{language}.json");
            return File.Exists(file) ? JsonSerializer.Deserialize<Dictionary<string, string>>(File.ReadAllText(file))! : [];
        }

        static IEnumerable<string> Marks(string text) => Mark().Matches(text).Select(x => x.Value).Order();
    }

    /// <summary>Otherwise a chapter forgets what the player chose, or checks for an answer that no choice gives.</summary>
    [Fact]
    public void An_answer_that_is_kept_returns_and_one_that_is_asked_for_can_be_given()
    {
        var rows = StoryFolder.FilesIn(content).SelectMany(File.ReadLines).ToArray();
        var kept = rows.Select(static x => KeptAnswer().Match(x)).Where(static x => x.Success).Select(Answer).ToHashSet();
        var asked = rows.SelectMany(static x => AskedAnswer().Matches(x)).Select(Answer).ToHashSet();

        // The answer about the tide will only be used by the next season.
        Assert.Equal(["Tide"], kept.Select(static x => x.Name).Except(asked.Select(static x => x.Name)));
        // The companion is chosen on a screen of its own.
        Assert.Empty(asked.Where(static x => x.Name != "Companion").Except(kept));

        static (string Name, string Value) Answer(Match match) => (match.Groups[1].Value, match.Groups[2].Value);
    }

    [GeneratedRegex(@"^\s*set \$SAVE_(\w+) = ""(\w+)""")]
    private static partial Regex KeptAnswer();

    [GeneratedRegex(@"\$SAVE_(\w+) [=!]= ""(\w+)""")]
    private static partial Regex AskedAnswer();

    [GeneratedRegex(@"\[[^\]]*\]|\{\d+\}")]
    private static partial Regex Mark();
}
