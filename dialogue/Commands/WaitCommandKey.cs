namespace Nightlore;

public sealed class WaitCommandKey : StoryCommandKeyBase, IStoryCommandAlias
{
    public const string COMMAND_NAME = "WAIT";
    public const string WAIT_FRAME = nameof(WAIT_FRAME);
    public const string WAIT_END_FRAME = nameof(WAIT_END_FRAME);

    /// <summary>For a WAIT without a number.</summary>
    public const float UsualSeconds = 0.5f;

    public override string CommandName => COMMAND_NAME;
    public override string[] Aliases { get; } = [WAIT_FRAME, WAIT_END_FRAME];

    public override string WordsBehind(DialogueCommand command) => "";

    public override bool IsOverAtOnce(DialogueCommand command) => true;
}
