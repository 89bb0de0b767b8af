using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Story commands for the campus. <c>LOOK_AT LanternHall zoom=2</c> moves the camera, <c>POINT_AT LanternHall</c> and <c>STOP_POINT_AT</c> show and hide
/// an arrow. <c>SET_TARGET target=LanternHall</c> does both, and lets only this building open, also by <c>CONTINUE_BY_BUTTON Touch</c>, until
/// <c>CLEAR_TARGET</c>. <c>DISABLE_CAMERA_MOVEMENT</c> and <c>ENABLE_CAMERA_MOVEMENT</c> decide whether the player can move the map.
/// </summary>
public sealed class CampusCameraInputCommandKey : StoryCommandKeyBase, IStoryCommandAlias
{
    public const string COMMAND_NAME = "CAMERA_INPUT";
    public const string ENABLE_MOVEMENT = "ENABLE_CAMERA_MOVEMENT";
    public const string DISABLE_MOVEMENT = "DISABLE_CAMERA_MOVEMENT";
    public const string LOOK_AT = nameof(LOOK_AT);
    public const string POINT_AT = nameof(POINT_AT);
    public const string STOP_POINT_AT = nameof(STOP_POINT_AT);
    public const string SET_TARGET = nameof(SET_TARGET);
    public const string CLEAR_TARGET = nameof(CLEAR_TARGET);

    public override string CommandName => COMMAND_NAME;
    public override string[] Aliases { get; } = [ENABLE_MOVEMENT, DISABLE_MOVEMENT, LOOK_AT, POINT_AT, STOP_POINT_AT, SET_TARGET, CLEAR_TARGET];
}

/// <summary>
/// Story commands that jump to a node: <c>BUILDING_BUILT_CHECK name=PillowFort JumpIfComplete=Node</c> if the building stands, <c>BUILDING_LEVEL_CHECK
/// name=LanternHall level=9</c> if its level is higher, <c>BUILDING_CHARACTERS_COUNT_CHECK name=LanternHall count=0</c> if more characters sit there.
/// </summary>
public sealed class CampusChecksCommandKey : StoryCommandKeyBase, IStoryCommandAlias
{
    public const string COMMAND_NAME = "CAMPUS_CHECKS";
    public const string BUILDING_BUILT_CHECK = nameof(BUILDING_BUILT_CHECK);
    public const string BUILDING_LEVEL_CHECK = nameof(BUILDING_LEVEL_CHECK);
    public const string BUILDING_CHARACTERS_COUNT_CHECK = nameof(BUILDING_CHARACTERS_COUNT_CHECK);

    public override string CommandName => COMMAND_NAME;
    public override string[] Aliases { get; } = [BUILDING_BUILT_CHECK, BUILDING_LEVEL_CHECK, BUILDING_CHARACTERS_COUNT_CHECK];
}

/// <summary>
/// Story commands for the balloon cat: <c>BRING_BALLOON_CAT</c> waits until it has arrived, <c>TUTORIAL_BALLOON_CAT</c> points at it until the player has
/// emptied its basket. Write <c>#press</c> behind the line between them.
/// </summary>
public sealed class TutorialBalloonCatCommandKey : StoryCommandKeyBase, IStoryCommandAlias
{
    public const string BRING_BALLOON_CAT = nameof(BRING_BALLOON_CAT);

    public override string CommandName => "TUTORIAL_BALLOON_CAT";
    public override string[] Aliases { get; } = [BRING_BALLOON_CAT];
}

/// <summary><c>LOCK_RECOMMENDED_BUTTON true</c> locks the campus' large button. <c>RESET_LEVEL_UP_CLICK_COUNT</c> lets it explain itself again.</summary>
public sealed class SetLockRecommendedButtonCommandKey : StoryCommandKeyBase, IStoryCommandAlias
{
    public const string RESET_LEVEL_UP_CLICK_COUNT = nameof(RESET_LEVEL_UP_CLICK_COUNT);

    public override string CommandName => "LOCK_RECOMMENDED_BUTTON";
    public override string[] Aliases { get; } = [RESET_LEVEL_UP_CLICK_COUNT];

    public override string WordsBehind(DialogueCommand command) => "true false";
}

[Requires(typeof(CampusView))]
public sealed class CampusPlayback : DialoguePlaybackBase, IDialogueTutorialPlaybackBase
{
    [Authored] private HoldTooltipOnButtonClick? levelUpTooltip;

    private readonly List<IPlaybackCommandHandler> handlers = [];

    public CampusView View => GetComponent<CampusView>()!;
    public HoldTooltipOnButtonClick? LevelUpTooltip => levelUpTooltip;

    protected override void OnInitialized()
    {
        base.OnInitialized();
        handlers.Add(new TutorialBalloonCatCommandHandler(Presenter!.CreateCommandKey<TutorialBalloonCatCommandKey>(), this));
        handlers.Add(new SetLockRecommendedButtonCommandHandler(Presenter.CreateCommandKey<SetLockRecommendedButtonCommandKey>(), this));
        handlers.Add(new CampusCameraInputCommandHandler(Presenter.CreateCommandKey<CampusCameraInputCommandKey>(), this));
        handlers.Add(new CampusChecksCommandKeyCommandHandler(Presenter.CreateCommandKey<CampusChecksCommandKey>(), this));
        handlers.ForEach(Presenter.AddCommandHandler);
    }

    /// <summary>Undoes what the story has changed, also when the player leaves in the middle.</summary>
    protected override void OnDisconnected()
    {
        base.OnDisconnected();
        handlers.ForEach(x => Presenter!.RemoveCommandHandler(x));
        handlers.Clear();
        if (IsDestroyed)
            return;
        View.ClearTarget();
        View.HidePointer();
        View.EnableMovementInput();
        View.SetInvisibleLockRecommendededButton(false);
    }
}

public sealed class CampusChecksCommandKeyCommandHandler(CampusChecksCommandKey key, CampusPlayback playback) : TutorialScreenHandler(key, playback)
{
    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        var (school, name) = (playback.View.ViewModel, command.ValueForKey("name") ?? "");
        routine = command.Alias.ToUpperInvariant() switch
        {
            CampusChecksCommandKey.BUILDING_BUILT_CHECK => Check(() => school.IsBuilt(name)),
            CampusChecksCommandKey.BUILDING_LEVEL_CHECK => Check(() => school.GetBuldingLevel(name) > command.ParseIntForKey("level")),
            CampusChecksCommandKey.BUILDING_CHARACTERS_COUNT_CHECK => Check(() => school.GetBuldingCharacters(name).Count > command.ParseIntForKey("count")),
            _ => null,
        };
        return true;

        // Until the server has answered, no building seems to exist.
        Routine Check(Func<bool> isComplete) =>
            Ask(command, () => playback.View.Controller is { IsInitialized: true }, () => isComplete() ? JumpIfComplete : null);
    }
}

public sealed class SetLockRecommendedButtonCommandHandler(
    SetLockRecommendedButtonCommandKey key, CampusPlayback playback) : TutorialScreenHandler(key, playback)
{
    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        routine = null;
        if (command.EqualsAliasName(SetLockRecommendedButtonCommandKey.RESET_LEVEL_UP_CLICK_COUNT))
            playback.LevelUpTooltip?.ResetClickCount();
        else
            playback.View.SetInvisibleLockRecommendededButton(command.ValueAt(0)?.Contains("true", StringComparison.OrdinalIgnoreCase) != false);
        return true;
    }
}
