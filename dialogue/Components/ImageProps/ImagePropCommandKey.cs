namespace Nightlore;

/// <summary><c>IMG Letter</c> holds a picture up, <c>IMG Letter CLEAR</c> takes it away.</summary>
public sealed class ImagePropCommandKey : StoryCommandKeyBase
{
    public const string CLEAR_NAME = "CLEAR";

    public const string COMMAND_NAME = "IMG";

    public override string CommandName => COMMAND_NAME;

    public override string WordsBehind(DialogueCommand command) => "* CLEAR";
}
