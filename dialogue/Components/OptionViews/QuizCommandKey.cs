namespace Nightlore;

/// <summary><c>QUIZ</c>, <c>QUIZ BOX</c>: the next lines ask, the next choices answer, in a list or in boxes.</summary>
public sealed class QuizCommandKey : StoryCommandKeyBase
{
    public const string QUIZ_BOX = "BOX";

    public override string CommandName => "QUIZ";

    public override string WordsBehind(DialogueCommand command) => QUIZ_BOX;
}
