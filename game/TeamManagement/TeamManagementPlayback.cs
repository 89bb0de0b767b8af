using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// <c>CHECK_PLATOON_SIZE size=3 JumpIfComplete=Node</c> asks how many characters are in the team, <c>CHECK_PLATOON_FULL</c> whether it has a free place.
/// <c>TEAM_MANAGEMENT_PREPARE_AWAIT_EXIT</c> before the player leaves and <c>TEAM_MANAGEMENT_AWAIT_EXIT</c> behind it wait until all is saved.
/// </summary>
public sealed class TeamManagementCommandKey : StoryCommandKeyBase, IStoryCommandAlias
{
    public const string COMMAND_NAME = "TEAM_MANAGEMENT";
    public const string CHECK_PLATOON_SIZE = nameof(CHECK_PLATOON_SIZE);
    public const string CHECK_PLATOON_FULL = nameof(CHECK_PLATOON_FULL);
    public const string TEAM_MANAGEMENT_PREPARE_AWAIT_EXIT = nameof(TEAM_MANAGEMENT_PREPARE_AWAIT_EXIT);
    public const string TEAM_MANAGEMENT_AWAIT_EXIT = nameof(TEAM_MANAGEMENT_AWAIT_EXIT);

    public override string CommandName => COMMAND_NAME;
    public override string[] Aliases { get; } = [CHECK_PLATOON_SIZE, CHECK_PLATOON_FULL, TEAM_MANAGEMENT_PREPARE_AWAIT_EXIT, TEAM_MANAGEMENT_AWAIT_EXIT];
}

[Requires(typeof(TeamManagementView))]
public sealed class TeamManagementPlayback : TutorialScreenPlayback<TeamManagementCommandKey>
{
    [Inject] private TeamService teamService = null!;

    protected override IPlaybackCommandHandler CreateHandler(TeamManagementCommandKey key) =>
        new TeamManagementCommandHandler(key, GetComponent<TeamManagementView>()!, teamService);
}
