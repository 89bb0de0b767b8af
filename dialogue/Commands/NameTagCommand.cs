using Nightlore.Engine;

namespace Nightlore;

public sealed class NameTagCommandKey : StoryCommandKeyBase
{
    public const string COMMAND_NAME = "NAMETAG";

    public override string CommandName => COMMAND_NAME;
}

/// <summary>Names the speaker of the next line: by the key of a text, or as it is written. NAR hides the name.</summary>
public sealed class NameTagPlaybackCommandHandler(NameTagCommandKey key) : PlaybackCommandHandlerBase(key)
{
    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        routine = null;
        if (command.Args.Count == 0)
            return false;
        Presenter.NameTagOverride.Value = command.ContainsKV(DialogueScriptConstants.OverrideNameTagNAR)
            ? DialogueScriptConstants.OverrideNameTagNAR : command.ValueAt(0);
        return true;
    }
}
