/*
 * Drives whole stories through a StoryRig and checks that each one gets to its end, whatever its
 * components, commands or jumps do. Most tests compare rig.Told, the ordered list of what was
 * shown, and look into rig.Log for the name of the culprit. Simulated time passes in Host.Run, so
 * long waits cost nothing; what happens without it took place inside Start or the call before.
 * Troublemaker and Listener are components that answer the presenter badly or in part.
 */
using System.Collections;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

/// <summary>A story reaches its end even if its components or commands fail.</summary>
public sealed class RunnerTests
{
    private const string TwoLines = """
        == Start
        One. @a1
        > ACTOR Wes
        Two. @a2
        """;

    /// <summary>A component that misbehaves in the given way.</summary>
    public sealed class Troublemaker : DialoguePlaybackBase
    {
        public string Way { get; set; } = "";

        /// <summary>
        /// A component answers by calling the callback. "never answers" has no case here, so the
        /// callback is left uncalled, and InterruptLine keeps silent for it too. "never dismisses"
        /// does answer, because its fault has to show later, in DismissLine.
        /// </summary>
        public override void RunLine(DialogueLocalizedLine line, Action? onDialogueLineFinished)
        {
            switch (Way)
            {
                case "fails":
                    throw new InvalidOperationException("no voice");
                case "answers twice":
                    onDialogueLineFinished!();
                    onDialogueLineFinished();
                    break;
                case "is destroyed":
                    SceneObject.Destroy();
                    break;
                case "never dismisses":
                    onDialogueLineFinished!();
                    break;
            }
        }

        public override void DismissLine(Action? onDismissalComplete)
        {
            if (Way != "never dismisses")
                onDismissalComplete?.Invoke();
        }

        /// <summary>
        /// The other ways do answer an interruption, so a line that got no answer in RunLine can
        /// still be closed here.
        /// </summary>
        public override void InterruptLine(DialogueLocalizedLine line, Action? onDialogueLineFinished)
        {
            if (Way != "never answers")
                onDialogueLineFinished?.Invoke();
        }
    }

    [Theory]
    [InlineData("fails", 0.1, "no voice")]
    [InlineData("answers twice", 0.1, "Troublemaker answered RunLine twice")]
    [InlineData("is destroyed", 0.1, null)]
    [InlineData("never dismisses", 25, "Troublemaker never answered DismissLine")]
    [InlineData("never answers", 125, "Troublemaker never answered RunLine")]
    public void A_component_that_misbehaves_is_named_and_holds_up_nothing(string way, double seconds, string? named)
    {
        // The troublemaker joins the rig's own reader, which goes on filling Told.
        using var rig = new StoryRig(TwoLines);
        var trouble = new SceneObject("Trouble").AddComponent<Troublemaker>();
        trouble.Way = way;
        rig.Presenter.ConnectPlayback(trouble);
        rig.Start().Host.Run(seconds);

        Assert.Equal(["One.", "Two.", "end"], rig.Told);
        if (named is null)
            Assert.Empty(rig.Log);
        else
            Assert.Contains(rig.Log, x => x.Contains(named));
    }

    [Fact]
    public void Commands_are_waited_for_or_jump_and_those_that_fail_or_that_nobody_knows_are_passed_over()
    {
        using var rig = new StoryRig("""
            == Start
            > BROKEN
            > WAIT 0.5
            One. @a1
            > GO Later
            Never. @a2
            == Later
            Two. @a3
            > GO Nowhere
            Three. @a4
            """);
        rig.Presenter.CommandDispatcher.CommandHandlers.Clear();
        // WAIT has to be added again, since the list was just emptied.
        rig.Presenter.AddCommandHandler(new WaitPlaybackCommandHandler(new()));
        rig.Presenter.AddCommandHandler(new PlaybackCommandHandlerAction(new Word("BROKEN"), _ => throw new InvalidOperationException("torn")));
        rig.Presenter.AddCommandHandler(new PlaybackCommandHandlerAction(new Word("GO"), x =>
        {
            // The handler jumps and also hands over a routine, so the runner has to wait for the
            // routine and still go on in the new node, not at "Never."
            rig.Presenter.Jump(x.Command.ValueAt(0)!);
            x.Routine = rig.Presenter.StartRoutine(Later());
            x.Success = true;
        }));
        rig.Start();
        // BROKEN has failed by now and WAIT holds the story, so no line is shown before time
        // passes.
        Assert.Empty(rig.Told);
        rig.Host.Run(1);
        Assert.Equal(["One.", "Two.", "Three.", "end"], rig.Told);
        Assert.Contains(rig.Log, x => x.Contains("torn"));
        // A jump to a node that doesn't exist is logged with its name, and the story goes on
        // behind the command with "Three."
        Assert.Contains(rig.Log, x => x.Contains("'Nowhere'"));

        static IEnumerator Later()
        {
            yield return null;
        }
    }

    private sealed record Word(string CommandName) : IStoryCommandKey
    {
        public string[] Aliases => [];
    }

    [Fact]
    public void Thousands_of_steps_that_take_no_time_follow_each_other_without_nesting()
    {
        // Start returns when the story stands at the choice, with 20,000 lines and the choice
        // told, and no frame has to run. If each step called the next, a chain this long would be
        // likely to overflow the stack.
        using var rig = new StoryRig("== Start\n" + string.Concat(Enumerable.Range(0, 20_000).Select(x => $"> ACTOR Wes\n{x} @a{x}\n")) + "* Stay @b0").Start();
        Assert.Equal(20_001, rig.Told.Count);
        Assert.True(rig.Presenter.StartReplayAtLine("line:a0"));
        // The replay from the first line tells all 20,001 entries once more, again within a single
        // call.
        Assert.Equal((40_002, "[Stay]"), (rig.Told.Count, rig.Told[^1]));
    }

    [Fact]
    public void A_story_that_runs_in_circles_ends()
    {
        // The two nodes hold nothing but jumps to each other, so no line or wait would ever
        // interrupt the circle.
        using var rig = new StoryRig("== Start\n-> Again\n== Again\n-> Start").Start();
        Assert.Equal(["end"], rig.Told);
        Assert.Contains(rig.Log, x => x.Contains("runs in circles"));
    }

    [Fact]
    public void Each_story_in_a_queue_can_be_skipped_and_the_last_one_ends_the_presenter()
    {
        using var rig = new StoryRig(TwoLines);
        rig.Reader.Waits = true;
        rig.Presenter.Headers!.DisableSkipConfirmation = true;
        var next = new StoryEventScriptHeaders("Next", StoryCompiler.Compile("== Start\nThree. @b1\nFour. @b2", "Next.story"));
        next.SetBoolValue(nameof(next.UseScriptText), true);
        next.DisableSkipConfirmation = true;
        rig.Presenter.EnqueueScript(next);
        // The task is taken before the start and spans the whole queue: it is still open after the
        // first skip and completes with the second.
        var exit = rig.Presenter.WaitForExitAsync();
        rig.Start();

        // With the confirmation disabled in both headers, the request takes effect without a
        // question. "Two." and "Four." are therefore missing from Told.
        rig.Presenter.UserRequestedSkip();
        rig.Host.Run(0.2);
        Assert.Equal(["One.", "end", "Three."], rig.Told);
        Assert.False(exit.IsCompleted);
        rig.Presenter.UserRequestedSkip();
        rig.Host.Run(0.2);
        Assert.Equal(["One.", "end", "Three.", "end"], rig.Told);
        Assert.True(exit.IsCompletedSuccessfully);
        Assert.True(rig.Presenter.IsDestroyed);
    }

    [Fact]
    public void Lines_grow_when_they_are_appended_and_keep_their_own_values()
    {
        // APPEND keeps the line after it open for one more. The first joins "No, 3." to the cats,
        // the second joins "Four." to both, and "Alone." follows no APPEND of that kind. The first
        // part still says 2 after $Count has become 3, so its value is fixed when it is told. The
        // backslash keeps the blank before "No".
        using var rig = new StoryRig("""
            == Start
            set $Count = 2
            > APPEND
            [e=smile]{$Count} cats. @a1
            set $Count = 3
            > APPEND
            \ No, {$Count}. @a2
            Four_ @a3
            Alone. @a4
            """);
        rig.Presenter.CommandDispatcher.CommandHandlers.Clear();
        rig.Presenter.AddCommandHandler(new PlaybackCommandHandlerAction(new Word("APPEND"), x =>
        {
            rig.Presenter.EnableAppendLine(true);
            x.Success = true;
        }));
        rig.Start();

        Assert.Equal(["2 cats.", "2 cats. No, 3.", "2 cats. No, 3.Four.", "Alone.", "end"], rig.Told);
        var last = rig.Reader.Lines[2];
        // The range covers what this line added, not the text it was added to.
        Assert.Equal("Four.", last.ParsedText[last.AppendTextRange]);
        // The underscore in the script is shown as a full stop without a pause, here the last
        // character.
        Assert.Equal([last.ParsedText.Length - 1], last.DontPauseCharactersPositions);
        // The joined lines make one log entry, under the id of the first and with the whole text.
        // A line that is still to be continued has none.
        Assert.Equal(("line:a1", last.ParsedText), (last.GetDialogueLOG()!.ID, last.GetDialogueLOG()!.LocalizedText));
        Assert.Null(rig.Reader.Lines[0].GetDialogueLOG());
    }

    [Fact]
    public void A_choice_that_no_screen_shows_doesnt_hold_the_story_up()
    {
        using var rig = new StoryRig("== Start\nOne. @a1\n* (if false) Never. @a2\n    Three. @a3\n* Always. @a4\n    Five. @a5\nSix. @a6");
        // The reader is taken away and Listener shows no choices, so the story must decide by
        // itself. It takes "Always.", the one whose condition doesn't forbid it, and "Five." is
        // heard.
        rig.Presenter.DisconnectPlayback(rig.Reader);
        var listener = new SceneObject("Listener").AddComponent<Listener>();
        rig.Presenter.ConnectPlayback(listener);
        rig.Start();
        Assert.Equal(["One.", "Five.", "Six."], listener.Heard);
    }

    /// <summary>Shows lines, but no choices.</summary>
    private sealed class Listener : DialoguePlaybackBase, IDialogueLineView
    {
        public bool IsUIControlsVisible => true;

        public void ShowUIControls(bool show) { }

        public Task CoverAsync(bool cover, float seconds) => Task.CompletedTask;

        public List<string> Heard { get; } = [];

        public override void RunLine(DialogueLocalizedLine line, Action? onDialogueLineFinished)
        {
            Heard.Add(line.ParsedText);
            onDialogueLineFinished?.Invoke();
        }
    }
}
