using Nightlore.Engine;

namespace Nightlore;

public sealed class SaveVariableCommandKey : StoryCommandKeyBase, IStoryCommandAlias
{
    public const string COMMAND_NAME = "SAVE_VARIABLES";
    public const string SAVE_PREFERENCES = nameof(SAVE_PREFERENCES);
    public const string REMOVE_VARIABLES_ALIAS = "REMOVE_VARIABLES";

    public override string CommandName => COMMAND_NAME;
    public override string[] Aliases { get; } = [SAVE_PREFERENCES, REMOVE_VARIABLES_ALIAS];

    public override bool IsOverAtOnce(DialogueCommand command) => !command.EqualsAliasName(REMOVE_VARIABLES_ALIAS);
}

/// <summary>Writes what a story has put into the player's save, or takes variables away.</summary>
public sealed class SaveVariablePlaybackCommandHandler(SaveVariableCommandKey key) : PlaybackCommandHandlerBase(key)
{
    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        routine = null;
        var variables = Presenter.VariableStorage;
        if (command.EqualsAliasName(SaveVariableCommandKey.SAVE_PREFERENCES))
        {
            variables.SavePreferences();
        }
        else if (command.EqualsAliasName(SaveVariableCommandKey.REMOVE_VARIABLES_ALIAS))
        {
            // Who goes on in a story has changed the save long ago.
            var keepsSave = Presenter.DialogueRunner.IsCatchingUp;
            foreach (var name in command.ToArrayOrEmpty(0).Where(x => !keepsSave || !DialogueVariableStorage.IsVariableCustomSavePrefix(x)))
                variables.Remove(name);
        }
        else
        {
            variables.WriteCustomSave();
        }
        return true;
    }
}
