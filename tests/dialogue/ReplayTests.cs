/*
 * Plays a short story, jumps back with StartReplayAtLine and checks what is told again, which
 * values hold meanwhile and where the reader ends up. Open builds the rig with a recorded mood and
 * with handlers for the commands MOOD and GO, and Step moves the reader on by one entry. A test
 * that leaves Waits off runs straight to the open choice on Start; once Waits is on, each entry
 * needs a Step. Participants write their state while the story is told and read it back when a
 * replay begins.
 */
using Xunit;

namespace Nightlore.Tests;

/// <summary>A replay shows the story again from an earlier line, and then continues where the player was.</summary>
public sealed class ReplayTests
{
    private const string Script = """
        == Start
        > MOOD glad
        One. @a1
        > MOOD sad
        Two. @a2
        > GO Stairs
        == Stairs
        Three. @a3
        * Up. @a4
        * Down. @a5
        Four. @a6
        """;

    private sealed record Word(string CommandName) : IStoryCommandKey
    {
        public string[] Aliases => [];
    }

    [Fact]
    public void Going_back_restores_the_screen_and_comes_back_to_the_choice_that_was_open()
    {
        using var rig = Open(out var mood);
        rig.Start();
        Assert.Equal(["One.", "Two.", "Three.", "[Up.] [Down.]"], rig.Told);
        Assert.Equal("sad", mood.Value);

        // The first pass ran to the choice by itself. From here on the reader waits, so the replay
        // shows Two at once and needs one Step for Three and one more for the choice.
        rig.Told.Clear();
        rig.Reader.Waits = true;
        Assert.True(rig.Presenter.StartReplayAtLine("line:a2"));
        Assert.Equal("sad", mood.Value);
        Assert.True(rig.Presenter.IsPlayback);
        Step(rig);
        Step(rig);
        // The jump was already made and isn't repeated; the choice is still open.
        Assert.Equal(["Two.", "Three.", "[Up.] [Down.]"], rig.Told);
        Assert.False(rig.Presenter.IsPlayback);
        rig.Reader.Choose!(1);
        Step(rig);
        Assert.Equal(["Two.", "Three.", "[Up.] [Down.]", "Four.", "end"], rig.Told);
    }

    [Fact]
    public void What_changes_while_the_story_is_told_again_leaves_the_present_as_it_is()
    {
        using var rig = Open(out var mood);
        rig.Start();
        rig.Reader.Waits = true;
        Assert.True(rig.Presenter.StartReplayAtLine("line:a1"));
        Assert.Equal("glad", mood.Value);
        // While the replay lasts, Value can be changed like the rest of the scene, but setting
        // Current throws. Three steps lead past Two and Three to the choice, where Value is "sad"
        // again and "angry" is forgotten.
        mood.Value = "angry";
        Assert.Equal("angry", mood.Value);
        Assert.Throws<InvalidOperationException>(() => mood.Current = "angry");
        Step(rig);
        Step(rig);
        Step(rig);
        Assert.Equal("sad", mood.Value);
        Assert.False(rig.Presenter.StartReplayAtLine("line:never"));
    }

    [Fact]
    public void A_participant_that_fails_spoils_neither_the_recording_nor_the_others()
    {
        using var rig = Open(out var mood);
        // The writer below captures this variable, so it throws while the story starts and works
        // as soon as the flag is cleared.
        var isBroken = true;
        rig.Presenter.CreateReplayRecorderHandler("broken", null, x => x.Write(isBroken ? throw new InvalidOperationException("torn") : 7), x => x.ReadInt64());
        // It records text during the first lines and is removed before the replay. Its reader
        // fails the test if the replay still hands it the old data.
        var left = rig.Presenter.CreateReplayRecorderHandler("leaves", null, x => x.Write("long ago"), _ => Assert.Fail("It has left."));
        rig.Reader.Waits = true;
        rig.Start();
        isBroken = false;
        Step(rig);
        Step(rig);
        rig.Presenter.RemoveReplayRecorderHandler(left);
        Step(rig);

        rig.Told.Clear();
        Assert.True(rig.Presenter.StartReplayAtLine("line:a3"));
        Assert.Equal("sad", mood.Value);
        Step(rig);
        Assert.Equal(["Three.", "[Up.] [Down.]"], rig.Told);
    }

    [Fact]
    public void Nothing_is_recorded_unless_the_story_says_so()
    {
        using var rig = new StoryRig(Script, records: false);
        // Without recording, the registration returns an invalid handle instead of throwing, so a
        // participant needs no check beforehand.
        Assert.False(rig.Presenter.CreateReplayRecorderHandler("late", null, null, null).IsValid);
        rig.Start();
        Assert.False(rig.Presenter.StartReplayAtLine("line:a1"));
        Assert.True(rig.Presenter.IsLive);
    }

    /// <summary>Its voice, its speakers and the lines to which it is appended apply only once, so the replay must restore them.</summary>
    [Fact]
    public void The_line_at_which_the_reader_stood_is_told_again_as_it_was()
    {
        // APPEND concerns the line after the next one: it keeps the coming line open, and the one
        // behind it is joined on. So "two," stands apart from "One,", "three" joins "two,", and
        // "four." joins both.
        using var rig = new StoryRig("""
            == Start
            One, @a1
            > APPEND
            two, @a2
            > APPEND
            > ASIDE
            three @a3
            four. @a4
            """);
        rig.Presenter.CommandDispatcher.CommandHandlers.Clear();
        rig.Presenter.AddCommandHandler(new PlaybackCommandHandlerAction(new Word("APPEND"), x => x.Success = Do(() => rig.Presenter.EnableAppendLine(true))));
        rig.Presenter.AddCommandHandler(new PlaybackCommandHandlerAction(new Word("ASIDE"),
            x => x.Success = Do(() => rig.Presenter.SpeakersOverride.Value!.Add("NONE"))));
        rig.Reader.Waits = true;
        rig.Start();
        Step(rig);
        Step(rig);
        Assert.True(rig.Presenter.StartReplayAtLine("line:a1"));
        Step(rig);
        Step(rig);
        Assert.False(rig.Presenter.IsPlayback);
        Assert.Equal(["One,", "two,", "two,three", "One,", "two,", "two,three"], rig.Told);
        // ASIDE ran once, before the reader came to this line. The speaker can be here after the
        // replay only if it was recorded with the line.
        Assert.Equal(["NONE"], rig.Reader.Lines[^1].Speakers!);
        Step(rig);
        Step(rig);
        Assert.Equal(["two,threefour.", "end"], rig.Told[^2..]);

        // Turns an action into a value, so that Success is set in the same expression and stays
        // unset if the action throws.
        static bool Do(Action action)
        {
            action();
            return true;
        }
    }

    private static StoryRig Open(out StringPlaybackValue mood)
    {
        var rig = new StoryRig(Script);
        // A lambda can't capture an out parameter, so a local variable holds the same object for
        // the handlers.
        var value = mood = new("mood", null);
        rig.Presenter.CreateReplayRecorderHandler("mood", null, value.Write, value.Read);
        // The list is emptied first, so that MOOD and GO are the commands that have a handler
        // here.
        rig.Presenter.CommandDispatcher.CommandHandlers.Clear();
        rig.Presenter.AddCommandHandler(new PlaybackCommandHandlerAction(new Word("MOOD"), x => (value.Value, x.Success) = (x.Command.ValueAt(0), true)));
        rig.Presenter.AddCommandHandler(new PlaybackCommandHandlerAction(new Word("GO"), x =>
        {
            rig.Presenter.Jump(x.Command.ValueAt(0)!);
            x.Success = true;
        }));
        return rig;
    }

    private static void Step(StoryRig rig)
    {
        rig.Reader.GoOn();
        rig.Host.Run(0.1);
    }
}
