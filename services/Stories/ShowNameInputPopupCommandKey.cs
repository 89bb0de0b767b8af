namespace Nightlore;

/// <summary><c>SHOW_NAME_INPUT</c> asks for the player's names, once in their life.</summary>
public sealed class ShowNameInputPopupCommandKey : StoryCommandKeyBase
{
    public const string COMMAND_NAME = "SHOW_NAME_INPUT";

    public override string CommandName => COMMAND_NAME;
}
