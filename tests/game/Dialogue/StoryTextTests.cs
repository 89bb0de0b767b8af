using Autofac;
using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

public sealed class StoryTextTests
{
    [Fact]
    public void A_tap_completes_the_line_the_next_one_reads_on()
    {
        using var scene = new TextScene();
        while (scene.Line != "np02")
            scene.Host.Step();
        scene.Scene.Run(0.6);
        Assert.False(scene.LineView.IsTextShown);

        scene.Tap();
        scene.Scene.Run(0.1);
        Assert.Equal(("np02", true), (scene.Line, scene.LineView.IsTextShown));

        scene.Tap();
        scene.Scene.Run(0.1);
        Assert.Equal("np03", scene.Line);

        // After the line has been shown in full, one tap is enough.
        scene.Scene.Run(4);
        scene.Tap();
        scene.Scene.Run(0.1);
        Assert.Equal("np04", scene.Line);
    }

    [Fact]
    public void From_the_log_the_story_is_told_again_and_goes_on_where_it_was()
    {
        using var scene = new TextScene();
        scene.ReadToChoices();
        scene.Choose("Hold it up to the lamp");
        scene.ReadTo("np12");

        scene.GoBackTo("np03");
        Assert.Equal(("np03", false), (scene.Line, scene.Log.IsLogActive));
        scene.ReadToChoices();
        Assert.Equal(["Hold it up to the lamp"], scene.Options);
        scene.Choose("Hold it up to the lamp");
        Assert.Equal("np09", scene.Line);
        scene.ReadTo("np12");
        scene.ReadTo("np14");
        Assert.Equal("I saw it at breakfast.<br>It had the soup.", scene.LineView.CurrentLine!.ParsedText);

        // The line comes after a choice, which isn't asked again.
        scene.GoBackTo("np09");
        Assert.Equal("np09", scene.Line);

        // Lines that were shown twice are in the log once.
        Assert.Equal(["np01", "np02", "np03", "np04", "np05", "np06", "np09", "np12", "np13"], scene.Log.Logs.Select(x => x.ID["line:".Length..]));
    }

    /// <summary>This also holds when the player doesn't wait for the typing, and for lines that are extended.</summary>
    [Fact]
    public void Faces_change_once_each_as_the_text_gets_there()
    {
        using var scene = new TextScene();
        var faces = new List<string?>();
        scene.LineView.MarkupPresented += x => faces.Add(x.Find("e"));
        scene.ReadToChoices();
        scene.Choose("Open it");
        scene.ReadTo("np12");
        scene.Tap();
        scene.Scene.Run(0.2);
        Assert.Equal("np13 smile", $"{scene.Line} {string.Join(' ', faces)}");
        while (scene.Line != "np14")
            scene.Host.Step();
        scene.Tap();
        scene.Scene.Run(0.2);
        Assert.Equal(["smile", "laugh"], faces);
    }

    [Fact]
    public void Whoever_taps_on_where_the_choices_come_takes_none_unread()
    {
        using var scene = new TextScene();
        var choices = scene.Scene.Find<DialogueScriptOptionsListPlaybackView>("Options");
        while (choices.OptionViews.Count == 0)
        {
            scene.Tap();
            scene.Host.Step();
        }
        scene.Scene.Run(0.5);
        Assert.Empty(scene.Options);
        scene.Scene.Run(0.5);
        Assert.Equal(3, scene.Options.Length);
    }

    [Fact]
    public void An_open_choice_is_still_open_after_going_back()
    {
        using var scene = new TextScene();
        scene.ReadToChoices();
        scene.GoBackTo("np02");
        Assert.Equal("np02", scene.Line);
        scene.ReadToChoices();
        Assert.Equal(3, scene.Options.Length);
        scene.Choose("Put it back until tomorrow");
        Assert.Equal("np11", scene.Line);
    }

    /// <summary>After going back, a picture, a quiz and a title card are as they were at that line.</summary>
    [Fact]
    public void Nothing_of_later_stays_on_the_stage()
    {
        using var scene = new TextScene();
        scene.ReadToChoices();
        scene.Choose("Open it");
        scene.ReadTo("np12");
        var picture = scene.Scene.Find<ImageProp>("@PCWinterholt");
        Assert.Equal(1, picture.CanvasGroup.Alpha);
        scene.GoBackTo("np03");
        Assert.Equal(0, picture.CanvasGroup.Alpha);

        scene.ReadToChoices();
        scene.Choose("Open it");
        scene.ReadTo("np12");
        Assert.Equal(1, picture.CanvasGroup.Alpha);
        scene.ReadToChoices();
        Assert.Equal(4, scene.Options.Length);
        scene.GoBackTo("np01");
        Assert.Equal(("np01", "Title"), (scene.Line, scene.LineView.CurrentSubLine.Key));
        Assert.False(scene.Scene.Has("Question"));
        scene.ReadToChoices();
        scene.Choose("Open it");
        scene.ReadToChoices();
        Assert.Equal(4, scene.Options.Length);
        Assert.True(scene.Scene.Has("Question"));
    }

    /// <summary>Choices are confirmed from the first quiz on, also those below a line, whose box has a lamp.</summary>
    [Fact]
    public void The_button_that_confirms_is_as_wide_as_the_answers_and_covers_no_lamp()
    {
        using var story = new PlayedStory("== Start\n> QUIZ\nWho is it? @g1\n* Wes. @g2\n* Lin. @g3\nSo. @g4\nSure? @g5\n* Yes. @g6\n* No. @g7");
        story.ReadToChoices();
        story.Scene.Run(0.5);
        var (button, answer) = (BoxOf("Options/Group/Confirm"), BoxOf("QuizOption"));
        Assert.Equal((answer.XMin, answer.XMax), (button.XMin, button.XMax));
        story.Scene.Click("Options/Group/Confirm");
        story.Scene.Run(0.5);
        story.ReadToChoices();
        Assert.False(BoxOf("Options/Group/Confirm").Overlaps(BoxOf("Box/Content/Panel/Continue")));

        Rect BoxOf(string name)
        {
            var rect = story.Scene.Object(name).Rect;
            var (min, max) = (rect.TransformPoint(new(rect.Rect.Min, 0)), rect.TransformPoint(new(rect.Rect.Max, 0)));
            return Rect.FromMinMax(new(min.X, min.Y), new(max.X, max.Y));
        }
    }

    [Fact]
    public void Read_by_itself_the_story_waits_for_the_log_and_for_a_hidden_interface()
    {
        using var scene = new TextScene();
        scene.ReadTo("np02");
        scene.Scene.Click("Auto");
        scene.Scene.Click("OpenLog");
        scene.Scene.Run(20);
        Assert.Equal("np03", scene.Line);
        scene.Scene.Click("ReadOn");
        scene.Scene.Run(0.5);
        // The story waits for a moment, so that the player can find the line again.
        Assert.Equal("np03", scene.Line);
        scene.Scene.Run(4);

        Assert.Equal("np04", scene.Line);
        scene.Scene.Click("Hide");
        scene.Scene.Run(20);
        Assert.Equal(("np04", 0), (scene.Line, scene.Scene.Find<CanvasGroup>("Interface").Alpha));
        scene.Tap();
        scene.Scene.Run(1);
        Assert.Equal(1, scene.Scene.Find<CanvasGroup>("Interface").Alpha);
        scene.Scene.Run(30);
        Assert.Equal(3, scene.Options.Length);
    }

    [Fact]
    public void A_quiz_asks_above_its_boxes_and_counts_only_a_confirmed_answer()
    {
        using var scene = new TextScene();
        scene.ReadToChoices();
        scene.Choose("Open it");
        scene.ReadToChoices();
        Assert.Equal("How many legs has the table in the reading room?", scene.Scene.Text("Question/Text"));

        scene.Choose("Four");
        scene.Choose("It sits");
        Assert.Equal(4, scene.Options.Length);
        scene.Scene.Click("Confirm");
        scene.ReadTo("np20");
        Assert.Equal("line:np19", scene.Presenter.CurrentOption!.Options[scene.Presenter.CurrentOption.SelectedOption].TextID);
    }

    /// <summary>When the player goes back to a line, music and rain also return to what they were.</summary>
    [Fact]
    public void Going_back_brings_the_sound_of_that_moment_back()
    {
        using var scene = new TextScene();
        var audio = scene.Services.Resolve<IAudioManager>();
        scene.ReadTo("np02");
        Run("SFX Page LOOP");
        // Stopping music that doesn't play must not affect what is restored later.
        Run("BGM Wind STOP");
        scene.ReadTo("np04");
        Run("SFX Page STOP");
        Run("BGM Wind FADE=0");
        scene.ReadTo("np05");
        Assert.Equal(("amb_Wind", null), Heard());

        scene.GoBackTo("np04");
        Assert.Equal(("bg_Home", "se_Page"), Heard());

        (string?, string?) Heard()
        {
            var scope = scene.Services.Resolve<IStoryEventService>().CurrentAudioScope;
            return (scope.FindAudioUnit(AudioChannelType.BGM)?.Clip?.Name, scope.FindAudioUnit(AudioChannelType.SFX, x => x.Settings.LoopForever)?.Clip?.Name);
        }

        void Run(string command)
        {
            scene.Presenter.CommandDispatcher.RunCommand(command, out var routines);
            scene.Until(() => routines?.All(x => !x.IsRunning) ?? true);
            scene.Scene.Run(0.5);
        }
    }

    [Theory]
    [InlineData("en"), InlineData("ja"), InlineData("ko"), InlineData("zh-CN"), InlineData("zh-TW")]
    public void Every_language_fits_its_box(string language)
    {
        using var scene = new TextScene(language);
        scene.ReadToChoices();
        scene.Save($"options-{language}");
        scene.Scene.Click("Option");
        scene.ReadTo("np12");
        var text = scene.LineView.CurrentSubLine.LineText!;
        Assert.Equal((false, 42), (text.Layout.IsCutOff, text.FontSize));
        scene.Save($"line-{language}");
        scene.Scene.Click("OpenLog");
        scene.Scene.Run(1);
        scene.Save($"log-{language}");
        scene.Scene.Click("ReadOn");
        scene.Scene.Run(1);

        // A text longer than writers may write gets smaller and isn't cut off.
        text.Text = string.Concat(Enumerable.Repeat(text.Text + " ", 2));
        Assert.False(text.Layout.IsCutOff);
    }
}
