using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// <c>SELECT_CHOOSEN</c> shows the first character in the training screen's row. <c>CHECK_POSTCARD_EQUIPPED JumpIfComplete=Node</c>
/// and <c>CHECK_CHARACTER_LEVEL level=5 JumpIfComplete=Node</c> ask about the shown character; the level must be beyond the given one.
/// </summary>
public sealed class TrainingSelectChoosenCommandKey : StoryCommandKeyBase, IStoryCommandAlias
{
    public const string COMMAND_NAME = "SELECT_CHOOSEN";
    public const string CHECK_POSTCARD_EQUIPPED = nameof(CHECK_POSTCARD_EQUIPPED);
    public const string CHECK_CHARACTER_LEVEL = nameof(CHECK_CHARACTER_LEVEL);

    public override string CommandName => COMMAND_NAME;
    public override string[] Aliases { get; } = [CHECK_POSTCARD_EQUIPPED, CHECK_CHARACTER_LEVEL];
}

[Requires(typeof(TrainingView))]
public sealed class TrainingPlayback : TutorialScreenPlayback<TrainingSelectChoosenCommandKey>
{
    [Authored] private MonsterInstanceDetailsContentProvider monsterContentProvider = null!;

    protected override IPlaybackCommandHandler CreateHandler(TrainingSelectChoosenCommandKey key) =>
        new TrainingSelectChoosenCommandHandler(key, GetComponent<TrainingView>()!, monsterContentProvider);
}

public sealed class TrainingSelectChoosenCommandHandler(
    TrainingSelectChoosenCommandKey key, TrainingView view, MonsterInstanceDetailsContentProvider characters)
    : TutorialScreenHandler(key, view)
{
    private TrainingViewModel Model => view.ViewModel;

    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        routine = command.Alias.ToUpperInvariant() switch
        {
            TrainingSelectChoosenCommandKey.CHECK_POSTCARD_EQUIPPED => Check(command, () => Model.HasPostCard),
            TrainingSelectChoosenCommandKey.CHECK_CHARACTER_LEVEL => Check(command, () => Model.Details!.Level > command.ParseIntForKey("level")),
            _ => WaitFor(() => characters.Count > 0, () => view.SelectModelType(characters.ElementIndexToSourceIndex(0))),
        };
        return true;
    }

    private Routine Check(DialogueCommand command, Func<bool> isComplete) =>
        Ask(command, () => Model.Details is not null, () => isComplete() ? JumpIfComplete : null);
}

/// <summary><c>SORT_CHOOSEN</c> puts the player's home character at the front of a row of characters.</summary>
public sealed class SortChoosenCommandKey : StoryCommandKeyBase
{
    public const string COMMAND_NAME = "SORT_CHOOSEN";

    public override string CommandName => COMMAND_NAME;
}

[Requires(typeof(MonsterInstanceDetailsContentProvider))]
public sealed class SortChoosenPlayback : TutorialScreenPlayback<SortChoosenCommandKey>
{
    [Inject] private HomeChoice homeChoice = null!;

    protected override IPlaybackCommandHandler CreateHandler(SortChoosenCommandKey key) => new PlaybackCommandHandlerAction(key, x =>
    {
        if (homeChoice.MenuCharacterName is { } name)
            GetComponent<MonsterInstanceDetailsContentProvider>()!.SortCharacterToFront(name);
        x.Success = true;
    });
}
