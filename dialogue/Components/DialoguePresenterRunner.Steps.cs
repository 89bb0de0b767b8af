/*
 * Carries out the steps of a story that offer choices or run commands, and registers the functions
 * and handlers these use. HandleOptions repeats a remembered choice or shows a new one; the answer
 * comes through SelectedOption to Take, which records it and goes on. A command is recorded, run
 * by the dispatcher, and completed at once or after its routines. Waiting for a command, for a
 * screen or in CatchUp uses the same routine field, which each of them clears before it goes on.
 */
using System.Collections;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class DialoguePresenterRunner
{
    /// <summary>
    /// Take looks up the chosen option here by its id when the answer is told as a line, so an
    /// option's id must equal its index.
    /// </summary>
    private StoryOption[] currentOptions = [];
    private Routine? runPlaybackCommandRoutine;
    private bool wasToldAgain;

    /// <summary>Not while the choices are still being handed out.</summary>
    public bool IsOptionSelectionAllowed { get; private set; }

    /// <param name="implementation">Up to six numbers, texts or flags in, one of them out.</param>
    public void AddFunction(string name, Delegate implementation)
    {
        // A name can't be taken over silently: to replace a function, remove the old one first.
        if (Dialogue.Functions.Exists(name))
            throw new ArgumentException($"Cannot register function {name}: a function with this name already exists");
        presenter?.Log($"Registered function {name} to method {implementation.Method.DeclaringType}.{implementation.Method.Name}");
        Dialogue.Functions.Register(name, implementation);
    }

    public void RemoveFunction(string name)
    {
        if (!Dialogue.Functions.Deregister(name))
            presenter?.LogError($"Cannot remove function {name}: no function with that name exists in the library");
    }

    public void AddCommandHandler(IPlaybackCommandHandler? handler)
    {
        if (handler is null)
            return;
        // Unlike a function's name that exists already, a handler that can't be added is only
        // logged, and the caller goes on.
        try
        {
            CommandDispatcher.AddCommandHandler(handler);
        }
        catch (Exception e)
        {
            Log.Exception(e, $"Failed to add command handler {handler.GetType().Name}");
        }
    }

    public void RemoveCommandHandler(IPlaybackCommandHandler handler) => CommandDispatcher.RemoveCommandHandler(handler);

    public void RemoveCommandHandler(string commandName) => CommandDispatcher.RemoveCommandHandler(commandName);

    private void HandleOptions(StoryOption[] options)
    {
        currentOptions = options;
        // True means that Take has already moved the story on, perhaps several steps, so nothing
        // may follow here.
        if (ChooseAgain(options))
            return;
        // A choice without a remembered answer ends the return to the saved place, even before its
        // line is reached. In ordinary reading this changes nothing.
        EndCatchingUp();
        ShowOptions(options);
    }

    private DialogueOptionPlaybackState MakeOptions(StoryOption[] options) => new()
    {
        Options = Array.ConvertAll(options, x => new DialogueOptionPlayback
        {
            Line = GetParsedOptionLine(x.LineId, x.Substitutions),
            TextID = x.LineId,
            DialogueOptionID = x.Id,
            IsAvailable = x.IsAvailable,
        }),
    };

    private void ShowOptions(StoryOption[] options)
    {
        var shown = MakeOptions(options);
        CurrentOption = shown;
        // A component that answers within RunOptions makes SelectedOption throw; TellAll logs this
        // and the choice stays open.
        IsOptionSelectionAllowed = false;
        TellAll(nameof(IDialoguePlaybackBase.RunOptions), x => x.RunOptions(shown, SelectedOption));
        IsOptionSelectionAllowed = true;
        // With an active options view the story now rests until SelectedOption is called. Without
        // one, an active line view decides: if it is missing too, the choice waits for a screen;
        // if it is there, an option is taken at once.
        if (GetPlaybackView<IDialogueOptionsView>() is not null)
            return;
        if (GetPlaybackView<IDialogueLineView>() is null)
        {
            // The screen is hidden or not open yet: no choice may be made unseen.
            this.StartRoutine(ShowOnceThereIsAScreen(options), ref runPlaybackCommandRoutine);
            return;
        }
        Log.Error($"Nobody shows the choices of {CurrentNodeName}; the first one is taken.");
        // Options that can't be chosen are passed over: if 0 isn't available and 1 is, 1 is taken.
        Take(shown, options.First(x => x.IsAvailable).Id);
    }

    private IEnumerator ShowOnceThereIsAScreen(StoryOption[] options)
    {
        while (GetPlaybackView<IDialogueLineView>() is null)
            yield return null;
        runPlaybackCommandRoutine = null;
        // Hands the choice out afresh, since components that came with the screen haven't received
        // it yet.
        ShowOptions(options);
    }

    private void SelectedOption(int id)
    {
        if (!IsOptionSelectionAllowed)
        {
            throw new InvalidOperationException(
                "Selecting an option on the same frame that options are provided is not allowed. Wait at least one frame before selecting an option.");
        }
        // An unknown or unavailable id is logged and ignored, so the reader can still choose
        // another.
        if (!IsExecutionStateWaitingOnOptionSelection || CurrentOption?.Options.Any(x => x.DialogueOptionID == id && x.IsAvailable) != true)
        {
            Log.Error($"Option {id} can't be chosen in {CurrentNodeName} now.");
            return;
        }

        Take(CurrentOption, id);
    }

    /// <summary>
    /// Serves the reader's answer, the repeated choice of ChooseAgain and the fallback of
    /// ShowOptions. When the answer is told as a line, it is recorded and counted like any other,
    /// and the story goes on only after it.
    /// </summary>
    private void Take(DialogueOptionPlaybackState shown, int id)
    {
        ScriptPlayer.RecordOptionSelected(shown.Options, id);
        shown.SelectedOption = id;
        Dialogue.Select(id);
        // Who comes back to the answer's first line doesn't have to choose again.
        ScriptPlayer.RecordSnapshot();
        if (RunSelectedOptionAsLine)
            HandleLine(currentOptions[id].LineId, currentOptions[id].Substitutions);
        else
            ContinueDialogue();
    }

    private void HandlePlaybackOptions(DialogueOptionPlaybackState state)
    {
        CurrentOption = state;
        // Only the first answer counts, and none once another choice has become current. Unlike in
        // ShowOptions, a component may answer while it is being called; the fallback below then
        // does nothing.
        var isChosen = false;
        TellAll(nameof(IDialoguePlaybackBase.RunOptions), x => x.RunOptions(state, Choose));
        if (GetPlaybackView<IDialogueOptionsView>() is null)
            Choose(state.SelectedOption);

        void Choose(int value)
        {
            if (isChosen || CurrentOption != state)
                return;
            isChosen = true;
            state.SelectedOption = value;
            ContinueAfterLine();
        }
    }

    private DialogueLocalizedLine GetParsedOptionLine(string id, string[] substitutions)
    {
        // Options skip PrepareAppendedLines and ModifyLine: they never join a group, and
        // components don't get to change them there.
        var line = LineProvider.GetLocalizedLine(id, substitutions);
        line.Text = LineProvider.Parse(line.RawText, substitutions);
        return line;
    }

    private void HandleCommand(string text)
    {
        ScriptPlayer.RecordCommand(text);
        RunPlaybackCommand(text);
    }

    private void RunPlaybackCommand(string text)
    {
        presenter?.Log("RUN COMMAND", text);
        OnCommand.Tell(text, "a command of a story");
        List<Routine>? routines = null;
        try
        {
            CommandDispatcher.RunCommand(text, out routines);
        }
        catch (Exception e)
        {
            Log.Exception(e, $"Failed to run command {text} of {ScriptProject?.Name}; the story goes on with the next step");
        }

        // One running routine is enough to wait. If none runs, or the runner is inactive, the
        // story goes on within this call.
        if (routines?.Any(x => x.IsRunning) == true && IsActiveAndEnabled)
            this.StartRoutine(WaitForCommand(routines, text), ref runPlaybackCommandRoutine);
        else
            CompleteCommand(text, dontRestart: false);
    }

    private IEnumerator WaitForCommand(List<Routine> routines, string text)
    {
        // They already run side by side, so waiting for one after the other takes as long as the
        // longest: 2 and 5 seconds make 5, not 7.
        foreach (var routine in routines)
            yield return routine;
        // Forgotten first: what follows may wait for a command of its own.
        runPlaybackCommandRoutine = null;
        CompleteCommand(text, dontRestart: true);
    }

    private void CompleteCommand(string text, bool dontRestart)
    {
        // A command that ends while the playback is being stopped must not move the story on.
        if (IsStoppingPlaybackProcess)
            return;
        presenter?.Log("COMPLETE COMMAND", text);
        var node = CommandDispatcher.CommandWantsToJump;
        // Cleared before the story goes on, as the next step may run a command at once, which
        // would otherwise find this target and jump again.
        CommandDispatcher.CommandWantsToJump = null;
        // When the story is replayed, the jump was made long ago: what followed it is next in the recording.
        if (node is not null && IsLive)
            CustomJump(node);
        else
            ContinueDialogue(dontRestart);
    }
}
