using System.Collections;
using Nightlore.Engine;

namespace Nightlore;

public sealed class TextPlaybackCommandHandler(TextCommandKey key) : PlaybackCommandHandlerBase(key)
{
    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        routine = null;
        if (command.EqualsAliasName(TextCommandKey.APPENDLINE_ALIAS))
        {
            Presenter.EnableAppendLine(true);
            return true;
        }
        if (Presenter.GetPlaybackView<DialogueScriptPlaybackLineView>() is not { } lineView)
            return true;

        if (command.EqualsAliasName(TextCommandKey.AUTOLINE))
            (lineView.OverrideAutoTime, lineView.OverrideAutoAdvance) = (SecondsIn(command), command.ContainsKey(TextCommandKey.CONTINUE));
        else if (TextCommandKey.TryGetTextStyleAsset(Resources, command, out var style, out var address))
            routine = CommonCommandHandlers.RoutineWaiting(lineView.StartRoutine(lineView.LoadTextStyle(style, address)), command);
        else
            routine = lineView.StartRoutine(Playback_TEXT(lineView, command));
        return true;
    }

    /// <summary>AUTOLINE 0 leaves it to the reader again.</summary>
    private static float? SecondsIn(DialogueCommand command) =>
        command.ParseFloatAt(0) is > 0 and var seconds || command.ContainsKey(TextCommandKey.CONTINUE) ? command.ParseFloatAt(0) : null;

    private static IEnumerator Playback_TEXT(DialogueScriptPlaybackLineView lineView, DialogueCommand command)
    {
        if (command.ContainsKV(TextCommandKey.TEXT_COMMAND_SHOW_OPTION_NAME))
            yield return lineView.SetActiveTextBox(true, command.ParseFloatAt(1, 1));
        else if (command.ContainsKV(TextCommandKey.TEXT_COMMAND_HIDE_OPTION_NAME))
            yield return lineView.SetActiveTextBox(false, command.ParseFloatAt(1, 1));
        else if (command.ContainsKV(TextCommandKey.TEXT_COMMAND_LARGE_OPTION_NAME))
            lineView.SetTextSizeScale(2);
        else if (command.ContainsKV(TextCommandKey.TEXT_COMMAND_SMALL_OPTION_NAME))
            lineView.SetTextSizeScale(0.5f);
        else if (command.ContainsKV(TextCommandKey.TEXT_COMMAND_CLEAR_OPTION_NAME))
            lineView.CurrentSubLine.ClearAllText();
        else if (command.TryGetValue(TextCommandKey.TEXTEFFECT_OPTION, out var effect))
            lineView.SetTextEffect(effect);
    }
}
