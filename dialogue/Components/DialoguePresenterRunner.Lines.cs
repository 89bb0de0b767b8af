/*
 * Takes a line from the script to the components and on to the next step. HandleLine records and
 * builds it, and Present starts the RunLine pass, which leads to DismissLine and then to
 * ContinueAfterLine, where the state of the line is reset and the dialogue continues. On the way
 * back to a saved place, CatchUp stands between building and presenting. A replayed line enters
 * through HandlePlaybackLine, which neither records nor counts it.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class DialoguePresenterRunner
{
    /// <summary>
    /// Tells whether the line before asked for an appended one. If A is told with appending
    /// enabled, B finds true here and is put behind A; if B doesn't enable it again, C finds false
    /// and starts a new group.
    /// </summary>
    private readonly BoolPlaybackValue appendLineWasEnabled = new("appendLineWasEnabled", false);
    private readonly BoolPlaybackValue appendLineEnabled = new("appendLineEnabled", false);

    /// <summary>The lines that are shown as one growing text.</summary>
    public DialogueLocalizedLinePlaybackList AppendedLines { get; } = new("AppendedLines");

    /// <summary>The line after the coming one is appended to it.</summary>
    public void EnableAppendLine(bool on) => appendLineEnabled.Value = on;

    private void HandleLine(string id, string[] substitutions)
    {
        // Set first: a component that answers at once starts the next step before this call returns.
        ScriptPlayer.RecordLine(id, substitutions);
        // Counted even if the line can't be made below, because CatchUp compares this number with
        // the one saved in the place.
        linesTold++;
        var line = MakeLine(id, substitutions);
        if (IsCatchingUp)
        {
            this.StartRoutine(CatchUp(line), ref runPlaybackCommandRoutine);
            return;
        }
        presenter.Live()?.OnLineReached();
        Present(line);
    }

    private void HandlePlaybackLine(string id, string[] substitutions) => Present(ScriptPlayer.MakeLine(() => MakeLine(id, substitutions)));

    private DialogueLocalizedLine? MakeLine(string id, string[] substitutions)
    {
        try
        {
            var line = LineProvider.GetLocalizedLine(id, substitutions);
            // Comes before ModifyLine, so that the components which change the line find its
            // joined Text and AppendedLineInfo.
            PrepareAppendedLines(line);
            ModifyLine(line);
            return line;
        }
        catch (Exception e)
        {
            Log.Exception(e, $"Failed to handle playback line {id}; the story goes on with the next");
            // Present takes null as a line to pass over and goes straight to ContinueAfterLine.
            return null;
        }
    }

    private void Present(DialogueLocalizedLine? line)
    {
        if (line is null)
            ContinueAfterLine();
        else
            RunPlaybackLine(line);
    }

    /// <summary>Puts the line behind those to which it is appended.</summary>
    private void PrepareAppendedLines(DialogueLocalizedLine line)
    {
        var group = AppendedLines.Value ?? [];
        if (!appendLineWasEnabled.Value)
            group.Clear();
        var info = new DialogueAppendedLineInfo { IsAppendedLine = appendLineEnabled.Value, WasAppendedLine = appendLineWasEnabled.Value };
        foreach (var earlier in group.Where(x => !x.SkipLine))
        {
            info.AppendedRawText += earlier.RawText;
            info.AppendedInfo.Add(new(earlier.TextID, default, default));
        }

        var own = LineProvider.Parse(line.RawText, line.Substitutions);
        // The Text of the last shown line already contains those before it, so one Append is
        // enough: in a group A, B, C, the Text of B holds A and B, and C is put behind that.
        // RawText holds only a line's own part, which is why the loop above has to gather it.
        var before = group.FindLast(x => !x.SkipLine)?.Text;
        info.AppendedParsedText = before?.Text ?? "";
        line.AppendedLineInfo = info;
        line.Text = before?.Append(own) ?? own;
        line.DontPauseCharactersPositions = [.. line.Text.QuietStops];
        // Added only now, or the line would be appended to itself. The list holds the same object,
        // so a SkipLine set later still counts when the next line is prepared.
        if (appendLineEnabled.Value)
            group.Add(line);
    }

    private void ModifyLine(DialogueLocalizedLine line)
    {
        // The presenter comes first, then the components in calling order. The first round ends
        // for all of them before the second begins, and one that fails is logged without stopping
        // the others.
        object[] all = [presenter!, .. AllPlaybackViews()];
        foreach (var component in all.OfType<IOnBeforeModifyLocalizedDialogueLine>())
            Guard(component, () => component.OnBeforeModifyLocalizedLine(line));
        foreach (var component in all.OfType<IOnModifyLocalizedDialogueLine>())
            Guard(component, () => component.OnModifyLocalizedLine(line));

        void Guard(object component, Action action)
        {
            try
            {
                action();
            }
            catch (Exception e)
            {
                Log.Exception(e, $"{component.GetType().Name} changing the line {line.TextID}");
            }
        }
    }

    private void RunPlaybackLine(DialogueLocalizedLine line)
    {
        if (presenter.Live() is not { Disposed: false })
            return;
        CurrentLine = line;
        IsReturning = false;
        // Keeps the view known so far when no active one is found.
        lineView = GetPlaybackView<IDialogueLineView>() ?? lineView;
        // If the reader advances early, a pass of InterruptLine replaces this one and ends in
        // DismissLine as well.
        BeginPass(nameof(IDialoguePlaybackBase.RunLine), (x, done) => x.RunLine(line, done), DismissLine);
    }

    private void DismissLine()
    {
        if (presenter.Live() is { Disposed: false })
            BeginPass(nameof(IDialoguePlaybackBase.DismissLine), (x, done) => x.DismissLine(done), ContinueAfterLine);
    }

    private void ContinueAfterLine()
    {
        presenter.Live()?.OnLineContinuedAfterDismiss();
        TellAll(nameof(IDialoguePlaybackBase.OnLineContinuedAfterDismiss), x => x.OnLineContinuedAfterDismiss());
        CurrentLine = null;
        // Must come before the reset in the next line: the other way round, false would be handed
        // on and no line would ever be appended.
        appendLineWasEnabled.Value = appendLineEnabled.Value;
        appendLineEnabled.Value = false;
        // By now, everything that commands have set for this line alone is reset.
        ScriptPlayer.RecordSnapshot();
        ContinueDialogue();
    }
}
