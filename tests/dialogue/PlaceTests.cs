/*
 * Reads a story up to some line, takes the runner's Place there and hands it to a second rig as
 * Left, to see where the story goes on. ReadTo plays with rain and picks the last choice, while
 * the second reading has dry weather, so a branch that was decided anew would show itself. Both
 * readings share the save dictionary, which answers the rig's save messages and starts afresh with
 * each test case. Open sets all this up and leaves Start to its callers, who must come after it.
 */
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Xunit;

namespace Nightlore.Tests;

/// <summary>A player who left a story in the middle continues there.</summary>
public sealed class PlaceTests
{
    private const string Script = """
        == Start
        if Weather() == "rain"
            It rains. @a1
        else
            It is dry. @a2
        > WAIT 50
        * Up. @a3
            Up there. @a4
        * Down. @a5
            > GO Down
            Down there. @a6
        set $coats = 3
        > REMOVE_VARIABLES $coats $SAVE_Umbrella
        set $steps = $steps + 1
        set $SAVE_Walks = $SAVE_Walks + 1
        {$steps + $coats} step. @a7
        * On. @a8
            The end. @a9
        """;

    private readonly Dictionary<string, float> save = new() { ["Umbrella"] = 1 };

    [Fact]
    public void The_story_goes_on_with_the_same_choices_and_counts_nothing_twice()
    {
        // The line reads 1 although $coats was set to 3, because REMOVE_VARIABLES takes $coats
        // away before $steps becomes 1.
        var place = ReadTo("1 step.");
        Assert.Equal(place, StoryPlace.Parse(place.ToString()));
        Assert.False(save.ContainsKey("Umbrella"));
        save["Umbrella"] = 2;
        using var rig = Open(Script, "dry", place);
        rig.Start();
        Assert.Equal(["> GO Down", "> REMOVE_VARIABLES $coats $SAVE_Umbrella", "1 step."], rig.Told);
        // Walks would be 2 if catching up wrote to the save again, and the new Umbrella would be
        // gone if it were removed a second time.
        Assert.Equal((1, 2), (save["Walks"], save["Umbrella"]));
        Assert.Equal(place, rig.Presenter.DialogueRunner.Place);

        // Lines from before the break can be replayed, and the lines after it are shown as usual.
        rig.Told.Clear();
        Assert.True(rig.Presenter.StartReplayAtLine("line:a1"));
        Assert.Equal("It rains.", rig.Told[^1]);
        Assert.True(rig.Presenter.StartReplayAtLine("line:a7"));
        GoOn(rig);
        rig.Reader.Choose!(0);
        Assert.Equal("The end.", rig.Told[^1]);
    }

    /// <summary>Saves also have places that were kept with the edition of the whole text.</summary>
    [Theory]
    [InlineData("", "", true)]
    [InlineData("> WAIT 50", "> WAIT 40\n> FADE // softer", false)]
    [InlineData("$steps + 1", "$steps + 2", false)]
    [InlineData("It rains.", "[e=shy]It rains.", false)]
    public void A_place_holds_whatever_happens_on_the_stage(string former, string latter, bool isOfText)
    {
        var place = ReadTo("1 step.");
        if (isOfText)
            place = place with { Edition = StoryCompiler.Compile(Script, "Rig.story").TextEdition };
        // Replace throws on an empty search text, so the unchanged script is handled apart.
        using var rig = Open(former.Length == 0 ? Script : Script.Replace(former, latter), "dry", place);
        rig.Start();
        // The number is left open because one case adds 2 to $steps instead of 1, which changes
        // the count but not the place.
        Assert.EndsWith(" step.", rig.Told[^1]);
    }

    /// <summary>The script has changed since, or the saved place can't be reached in it.</summary>
    [Theory]
    [InlineData("Up there. @a4", "Up there. @a4\n    Still up. @a10", 0)]
    [InlineData("== \"rain\"", "== \"storm\"", 0)]
    [InlineData("> WAIT 50", "> CALLSCREEN INCOMING", 0)]
    [InlineData("dry", "dry", 40)]
    public void A_place_that_is_gone_is_no_place(string former, string latter, int lines)
    {
        // ReadTo goes Down, so the line that the first case adds below Up was not on the reader's
        // path, and the place is lost all the same. The last case keeps the script and asks for 40
        // lines more than were read.
        var place = ReadTo("The end.");
        using var rig = Open(Script.Replace(former, latter), "dry", place with { Lines = place.Lines + lines });
        rig.Start();
        Assert.Equal("It is dry.", rig.Told[^1]);
        Assert.False(rig.Presenter.DialogueRunner.IsCatchingUp);
    }

    private StoryPlace ReadTo(string line)
    {
        using var rig = Open(Script, "rain", null);
        rig.Start();
        // The line must be one that this path reaches, since nothing else ends the loop.
        while (rig.Told[^1] != line)
        {
            if (rig.Told[^1][0] == '[')
                rig.Reader.Choose!(rig.Reader.Shown!.Options.Length - 1);
            else
                GoOn(rig);
        }
        return rig.Presenter.DialogueRunner.Place;
    }

    private static void GoOn(StoryRig rig)
    {
        rig.Reader.GoOn();
        // 51 seconds outlast the script's WAIT 50.
        rig.Host.Run(51);
    }

    private StoryRig Open(string script, string weather, StoryPlace? left)
    {
        var rig = new StoryRig(script);
        rig.Messenger.Register<SetLocalSaveValueMessage<float>>(this, (_, x) => save[x.Key] = x.Value);
        rig.Messenger.Register<GetLocalSaveValueMessage<float>>(this, (_, x) => x.Reply(save.GetValueOrDefault(x.Key, x.DefaultValue)));
        rig.Messenger.Register<DeleteLocalSaveValueMessage>(this, (_, x) => x.Reply(save.Remove(x.Key)));
        rig.Presenter.DialogueRunner.AddFunction("Weather", () => weather);
        rig.Presenter.Left = left;
        rig.Reader.Waits = true;
        return rig;
    }
}
