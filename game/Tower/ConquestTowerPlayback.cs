using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// <c>CHECK_CONQUEST_LEVEL levelIndex=3 JumpIfComplete=Node</c> jumps to the node if the player has won more floors; <c>CHECK_RHYTHM_LEVEL
/// level=Stage</c> does so for a stage of the music game. <c>WAIT_FOR_RHYTHM_TO_FINISH</c> waits until the music game has ended.
/// </summary>
public sealed class ConquestTowerCommandKey : StoryCommandKeyBase, IStoryCommandAlias
{
    public const string COMMAND_NAME = "CONQUEST";
    public const string WAIT_FOR_RHYTHM_TO_FINISH = nameof(WAIT_FOR_RHYTHM_TO_FINISH);
    public const string CHECK_CONQUEST_LEVEL = nameof(CHECK_CONQUEST_LEVEL);
    public const string CHECK_RHYTHM_LEVEL = nameof(CHECK_RHYTHM_LEVEL);

    public override string CommandName => COMMAND_NAME;
    public override string[] Aliases { get; } = [WAIT_FOR_RHYTHM_TO_FINISH, CHECK_CONQUEST_LEVEL, CHECK_RHYTHM_LEVEL];
}

[Requires(typeof(ConquestTowerView))]
public sealed class ConquestTowerPlayback : TutorialScreenPlayback<ConquestTowerCommandKey>
{
    protected override IPlaybackCommandHandler CreateHandler(ConquestTowerCommandKey key) => new ConquestTowerHandler(key, GetComponent<ConquestTowerView>()!);
}

public sealed class ConquestTowerHandler(ConquestTowerCommandKey key, ConquestTowerView view) : TutorialScreenHandler(key, view)
{
    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        var model = view.ViewModel;
        routine = command.Alias.ToUpperInvariant() switch
        {
            ConquestTowerCommandKey.WAIT_FOR_RHYTHM_TO_FINISH => WaitFor(() => !view.IsPlayingRhythm),
            ConquestTowerCommandKey.CHECK_CONQUEST_LEVEL => Check(command, () => model.ChallengeFloor > command.ParseIntForKey("levelIndex")),
            ConquestTowerCommandKey.CHECK_RHYTHM_LEVEL => Check(command, () => model.CompletedRhythmStages.ContainsKey(command.ValueForKey("level") ?? "")),
            _ => null,
        };
        return true;
    }

    private Routine Check(DialogueCommand command, Func<bool> isComplete) =>
        Ask(command, () => view.ViewModel.CanChallenge, () => isComplete() ? JumpIfComplete : null);
}
