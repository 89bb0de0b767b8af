/*
 * Holds the words that a script may use to lead a tutorial, and the arguments that can follow
 * them. TutorialNavigateCommandHandler takes this key and chooses its work by comparing a
 * command's alias with these constants.
 */
namespace Nightlore;

/// <summary>
/// Leads a tutorial through the game. <c>NAVIGATE Training</c> opens a screen, <c>CONTINUE_BY_BUTTON Summon</c> points at a button until
/// it is pressed, <c>WAIT_FOR_VIEWTYPE SummonView</c> waits for a screen.
/// </summary>
public sealed class TutorialNavigateCommandKey : StoryCommandKeyBase, IStoryCommandAlias
{
    public const string COMMAND_NAME = "NAVIGATE";
    /// <summary>
    /// The handler turns the alias to upper case before comparing, so these values must be upper
    /// case. With nameof, renaming a constant also changes the word that scripts have to write.
    /// </summary>
    public const string CONTINUE_BY_BUTTON = nameof(CONTINUE_BY_BUTTON);
    public const string WAIT_FOR_VIEWNAME = nameof(WAIT_FOR_VIEWNAME);
    public const string WAIT_FOR_VIEWTYPE = nameof(WAIT_FOR_VIEWTYPE);
    public const string WAIT_FOR_BUTTON = nameof(WAIT_FOR_BUTTON);
    public const string STARTSTORY_NAME = "STARTSTORY";
    public const string HIGHLIGHT = nameof(HIGHLIGHT);
    public const string HIGHLIGHT_OFF = nameof(HIGHLIGHT_OFF);
    public const string DISABLE_UI = nameof(DISABLE_UI);
    public const string ENABLE_UI = nameof(ENABLE_UI);
    public const string BEGIN_WAIT_FOR_RESPONSE = nameof(BEGIN_WAIT_FOR_RESPONSE);
    public const string END_WAIT_FOR_RESPONSE = nameof(END_WAIT_FOR_RESPONSE);

    public override string CommandName => COMMAND_NAME;

    public override string[] Aliases { get; } =
    [
        CONTINUE_BY_BUTTON, WAIT_FOR_VIEWNAME, WAIT_FOR_VIEWTYPE, WAIT_FOR_BUTTON, STARTSTORY_NAME, HIGHLIGHT, HIGHLIGHT_OFF,
        DISABLE_UI, ENABLE_UI, BEGIN_WAIT_FOR_RESPONSE, END_WAIT_FOR_RESPONSE,
    ];

    /// <summary>
    /// Names the argument keys that the handler reads, and needs to change along with them.
    /// </summary>
    public override string WordsBehind(DialogueCommand command) =>
        "* ViewType= ViewName= view= parent= interactable= enabled= xOffset= yOffset= ContinueOnTimeout= JumpOnError= Async= active= Callback= ShowPointer= blocksRaycasts=";
}
