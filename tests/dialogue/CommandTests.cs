/*
 * Checks how story text turns into action: the parsing of command lines and short places, the
 * dispatch to handlers, properties of scene objects, headers and asset names. The parsing tests
 * call DialogueUtility directly, whereas others read a small script through a StoryRig or compile
 * one. The nested keys share a word, and Lamp has members with and without marks, so that a test
 * can tell the cases apart by what was called or changed.
 */
using System.Numerics;
using Brindle;
using Duskmere;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

/// <summary>How command lines are read and passed to their handlers.</summary>
public sealed class CommandTests
{
    /// <summary>
    /// The expected text shows a comma where an argument has Seperator set, the last one included.
    /// A comma within a word belongs to the value, so "x,y" is one argument and "x , y" is two.
    /// Spaces around = still join key and value, and quotes within parentheses stay in the value.
    /// </summary>
    [Theory]
    [InlineData("CMD a=1, b = 2, c", "a=1, b=2, c,")]
    [InlineData("CMD x , y", "x, y,")]
    [InlineData("CMD x,y", "x,y,")]
    [InlineData("CMD a= b =c", "a=b=c,")]
    [InlineData("CMD = b", "b,")]
    [InlineData("CMD =b", "=b,")]
    [InlineData("CMD text=\"x = y\" (a \"b\" (c)) d", "text=x = y (a \"b\" (c)) d,")]
    [InlineData("CMD \"a\"b \"\"", "a b ,")]
    [InlineData("CMD a,=b ,", "a=b,")]
    [InlineData("CMD (never closed d=1", "(never closed d=1,")]
    [InlineData("CMD \"say \\\"hi\\\"\"", "say \"hi\",")]
    [InlineData("CMD", "")]
    public void A_command_line_becomes_arguments(string text, string expected)
    {
        Assert.True(DialogueUtility.TryCreateCommand(text, out var command));
        Assert.Equal("CMD", command.Alias);
        Assert.Equal(expected, string.Join(' ', command.Args.Select(x => (x.HasKey ? $"{x.Key}=" : "") + x.Value + (x.Seperator ? "," : ""))));
        Assert.False(DialogueUtility.TryCreateCommand("  ", out _));
    }

    [Fact]
    public void Arguments_are_read_the_same_on_every_device()
    {
        DialogueUtility.TryCreateCommand("CMD K=1 2 3 L=4.5 ON=True OFF=no C=hsv(0,0,1) H=#f00 V=1,2.5 I=2.0", out var command);
        Assert.True(command.TryGetValues("k", out var values));
        Assert.Equal(["1", "2", "3"], values!);
        // 2.0 reads as the integer 2, but 4.5 is no integer and yields the fallback 9, just as a
        // missing key yields its fallback 7.
        Assert.Equal((4.5f, 7f, 2, 9),
            (command.ParseFloatForKey("L"), command.ParseFloatForKey("none", 7), command.ParseIntForKey("I"), command.ParseIntForKey("L", 9)));
        // The word "no" is read as false; if it were merely unreadable, the fallback true would
        // show.
        Assert.Equal((true, false, true), (command.ParseBoolForKey("ON"), command.ParseBoolForKey("OFF", true), command.ParseBoolForKey("none", true)));
        Assert.Equal((Color.White, new Color(1, 0, 0)), (command.ParseColorForKey("C", default), command.ParseColorForKey("H", default)));
        Assert.True(command.TryParseVector2ForKey("V", out var vector));
        Assert.Equal(new Vector2(1, 2.5f), vector);
        // Assert.Throws takes the exact type, so a derived ArgumentOutOfRangeException would fail
        // here.
        Assert.Throws<ArgumentException>(() => command.Values(99));
    }

    [Theory]
    [InlineData("Left", DialoguePositionSlot.Left, 1, 0, false, false)]
    [InlineData("right-0.25@1.2", DialoguePositionSlot.Right, 1.2, -0.25, false, false)]
    [InlineData("closeup", DialoguePositionSlot.Center, 1, 0, true, false)]
    [InlineData("Lefthide", DialoguePositionSlot.Left, 1, 0, false, true)]
    [InlineData("@2", DialoguePositionSlot.Center, 2, 0, false, false)]
    [InlineData("", DialoguePositionSlot.Center, -1, 0, false, false)]
    public void Places_are_written_short(string text, DialoguePositionSlot slot, float scale, float offset, bool closeUp, bool hidden) =>
        Assert.Equal(new() { Slot = slot, Scale = scale, Offset = offset, IsCloseUp = closeUp, Cleared = hidden },
            DialogueUtility.ParsePositionFromShortString(text));

    private sealed class DoorKey : StoryCommandKeyBase, IStoryCommandAlias
    {
        public override string CommandName => "DOOR";
        public override string[] Aliases => ["OPEN", "KNOCK"];
    }

    private sealed class BellKey : StoryCommandKeyBase, IStoryCommandAlias
    {
        public override string CommandName => "BELL";
        public override string[] Aliases => ["KNOCK"];
    }

    [Fact]
    public void A_word_reaches_the_first_willing_handler_of_every_command_that_it_means()
    {
        using var rig = new StoryRig("== Start\nOne. @a1");
        var told = new List<string>();
        Add(new DoorKey(), "declines", takes: false);
        Add(new DoorKey(), "door", takes: true);
        Add(new DoorKey(), "too late", takes: true);
        Add(new BellKey(), "bell", takes: true);

        var dispatcher = rig.Presenter.CommandDispatcher;
        // KNOCK means both DOOR and BELL, and each gets its own round. For DOOR, the first handler
        // declines, the second accepts and the third is never asked. Alias keeps the spelling of
        // the line, while KeyName is the command's own.
        Assert.True(dispatcher.RunCommand("knock twice", out var routines));
        Assert.Equal(["declines DOOR knock", "door DOOR knock", "bell BELL knock"], told);
        Assert.Null(routines);
        Assert.False(dispatcher.RunCommand("WINDOW", out _));

        // This handler sets a routine without touching Success, which the dispatcher is expected
        // to answer with an exception. The earlier BELL handler has to go first, as it would
        // accept and end the round.
        rig.Presenter.AddCommandHandler(new PlaybackCommandHandlerAction(new BellKey(),
            x => x.Routine = rig.Presenter.StartRoutine(new List<int>().GetEnumerator())));
        dispatcher.CommandHandlers["BELL"].RemoveAt(0);
        Assert.Throws<InvalidOperationException>(() => dispatcher.RunCommand("BELL", out _));

        void Add(IStoryCommandKey key, string name, bool takes) => rig.Presenter.AddCommandHandler(new PlaybackCommandHandlerAction(key, x =>
        {
            told.Add($"{name} {x.Command.KeyName} {x.Command.Alias}");
            x.Success = takes;
        }));
    }

    public sealed class Lamp : Component
    {
        [Authored] private float m_Light = 1;

        public float Light { get => m_Light; set => m_Light = value; }
        public bool Secret { get; set; }
        public int Turns { get; private set; }

        /// <summary>
        /// Wired lets a message call this method. Break lacks the mark, so SendMessage returns true
        /// for it and yet Turns stays 3 instead of becoming -1.
        /// </summary>
        [Wired]
        public void Turn(int times) => Turns += times;

        public void Break() => Turns = -1;
    }

    [Fact]
    public void Objects_take_places_and_only_what_templates_could_set()
    {
        using var host = new Host();
        var stage = new SceneObject("Stage").Transform;
        stage.Position = new(10, 0, 0);
        var item = new SceneObject("Lamp", stage);
        var lamp = item.AddComponent<Lamp>();

        Assert.True(CommonCommandHandlers.SetTransformProperties(item, stage, "position_y", "2"));
        // Values count from the stage: its X of 10 plus 1 gives 11. The empty part between the
        // commas leaves Y at the 2 set before.
        Assert.True(CommonCommandHandlers.SetTransformProperties(item, stage, "POSITION", "1,,3"));
        Assert.Equal(new(11, 2, 3), item.Transform.Position);
        Assert.True(CommonCommandHandlers.SetTransformProperties(item, stage, "LOCAL_SCALE", "(\"y\": 4)"));
        Assert.Equal(new(1, 4, 1), item.Transform.LocalScale);
        Assert.False(CommonCommandHandlers.SetTransformProperties(item, stage, "anchored_position", "1"));
        Assert.False(CommonCommandHandlers.SetTransformProperties(item, stage, "COLOUR", "red"));

        Assert.True(CommonCommandHandlers.SendMessage(item, "SEND_MESSAGE_INT", "Turn,3"));
        Assert.True(CommonCommandHandlers.SendMessage(item, "SEND_MESSAGE", "Break"));
        Assert.Equal(3, lamp.Turns);
        // An entry with _Component sets members of that component, and one without it sets the
        // object itself, here its tag. Secret has no authored field and stays false, yet the call
        // returns true.
        Assert.True(CommonCommandHandlers.SetComponentProperties(item, "SET_COMPONENT_PROPERTIES",
            "[(\"_Component\": \"Lamp\", \"Light\": 0.5), (\"_Component\": \"Lamp\", \"Secret\": true), (\"Tag\": \"Lit\")]"));
        Assert.Equal((0.5f, false, "Lit"), (lamp.Light, lamp.Secret, item.Tag));
    }

    private sealed class Knocking(string name, string words) : StoryCommandKeyBase, IStoryCommandAlias
    {
        public override string CommandName => name;
        public override string[] Aliases => ["KNOCK"];

        public override string WordsBehind(DialogueCommand command) => words;
    }

    /// <summary>The word runs both, so each may have words that the other doesn't know.</summary>
    [Fact]
    public void Commands_may_share_a_word()
    {
        using var rig = new StoryRig("== Start\n> KNOCK LOUD\n> KNOCK TWICE\n> KNOCK BLUE");
        // Each key knows one word, so LOUD and TWICE pass because one of the two commands accepts
        // them. BLUE suits neither and is reported at row 4, the heading being row 1.
        var words = new StoryWords([new Knocking("DOOR", "LOUD"), new Knocking("WALL", "TWICE")], rig.Host.Part<TemplateLibrary>(), Absent.Of<IPopupFactory>());
        var mistake = Assert.Single(words.FindMistakes((StoryEventScriptHeaders)rig.Presenter.Headers!, new()));
        Assert.Equal((4, "BLUE"), (mistake.Row, mistake.Word));
    }

    [Fact]
    public void Headers_come_from_the_story_then_from_its_preset()
    {
        var program =
            StoryCompiler.Compile("== Start\n: logging TRUE\n: Localization Extra\n: DisableSkip true \nOne. @a1\n== Later\n: Mood glad", "Arrival.story");
        var headers = new StoryEventScriptHeaders("stories/Arrival", program);
        // The story's own TRUE wins over the preset's false, while the popup, which the story
        // doesn't name, comes from the preset. Neither names a scene, so that stays null.
        headers.ApplyPresets(new() { Headers = new() { ["StoryPreset"] = new() { Popup = "Own", Logging = false } } });
        Assert.Equal(("Arrival", "Own", true, true, null),
            (headers.BaseFilename, headers.HeaderPopupName, headers.Logging, headers.DisableSkip, headers.HeaderSceneName));
        Assert.Equal(["Arrival", "Monsters", "Extra"], headers.HeaderValue("Localization")!);
        Assert.Equal("glad", headers.GetStringValueAtNode("Later", "mood"));

        // With untouched presets, the same program gets a scene, which the replaced Headers above
        // left null.
        var usual = new StoryEventScriptHeaders("Arrival", program);
        usual.ApplyPresets(new());
        Assert.Equal(("StoryPresenter", "StoryScene", DialogueHeaderAudioScopeOptions.StoryEvent),
            (usual.HeaderPresenter, usual.HeaderSceneName, usual.AudioScope));
    }

    [Fact]
    public void Assets_are_known_by_the_names_of_the_script()
    {
        using var rig = new StoryRig("== Start\nOne. @a1");
        var resources = rig.Presenter.Resources;
        var found = new List<AssetInfo>();
        Assert.True(resources.AddAssetPath<AudioClip>("Bell", "se_Bell", found));
        // A repeated path returns false but is still written to found, hence the 2 there.
        // CollectedAssetInfo holds 2 for the two different paths, and the later one answers for
        // Bell.
        Assert.False(resources.AddAssetPath<AudioClip>("Bell", "se_Bell", found));
        Assert.True(resources.AddAssetPath<AudioClip>("Bell", "se_OtherBell"));
        Assert.Equal((2, 2, "se_OtherBell"), (found.Count, resources.CollectedAssetInfo.Count, resources.GetAssetPathOrDefault<AudioClip>("Bell")));
        // Paths are known by name and type together: the clip has one and merely isn't loaded,
        // while a sprite named Bell has none.
        Assert.Equal(StoryEventResources.GetOperationError_NotLoaded, resources.GetOperationHandle("Bell", typeof(AudioClip)).Error);
        Assert.Equal(StoryEventResources.GetOperationError_MissingAssetPath, resources.GetOperationHandle("Bell", typeof(Sprite)).Error);

        resources.VoicesPath = "Arrival";
        // A bare name gets the folder and .ogg, an ending that is already there isn't doubled, and
        // @ takes the rest as the full path.
        Assert.Equal(["Arrival/a1.ogg", "Arrival/a1.ogg", "elsewhere/a1.wav"],
            new[] { "a1", "a1.ogg", "@elsewhere/a1.wav" }.Select(resources.GetVoiceAssetFullPath));
        // Behind @ stands the address itself, so it is found although the lookup returns null.
        // With nothing behind it, the call returns false.
        Assert.True(resources.TryGetAssetPathByKey("@se_Bell", _ => null, out _, out var address));
        Assert.Equal("se_Bell", address);
        Assert.False(resources.TryGetAssetPathByKey("@", _ => "", out _, out _));
    }
}
