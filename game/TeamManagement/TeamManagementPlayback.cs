using System.Collections;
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

    protected override IPlaybackCommandHandler CreateHandler(TeamManagementCommandKey key) => new TeamManagementCommandHandler(key, GetComponent<TeamManagementView>()!, teamService);
}

public sealed class TeamManagementCommandHandler(TeamManagementCommandKey key, TeamManagementView view, TeamService teamService) : TutorialScreenHandler(key, view)
{
    private Task<bool>? teamManagementExitTask;

    private TeamDetails? Team => view.ViewModel.Team;

    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        routine = command.Alias.ToUpperInvariant() switch
        {
            TeamManagementCommandKey.CHECK_PLATOON_SIZE => Check(command, x => x.MobCount >= command.ParseIntForKey("size", 1)),
            TeamManagementCommandKey.CHECK_PLATOON_FULL => Check(command, static x => !x.CanFillAll),
            TeamManagementCommandKey.TEAM_MANAGEMENT_AWAIT_EXIT => Presenter.StartRoutine(AwaitExit(command.ValueForKey(JumpOnError))),
            _ => null,
        };
        if (command.EqualsAliasName(TeamManagementCommandKey.TEAM_MANAGEMENT_PREPARE_AWAIT_EXIT))
            teamManagementExitTask = teamService.TutorialWaitingForTeamManagementToBeDone();
        return true;
    }

    private Routine Check(DialogueCommand command, Func<TeamDetails, bool> isComplete) =>
        Ask(command, () => view.ViewModel.IsInitialized, () => Team is not { } team ? JumpOnError : isComplete(team) ? JumpIfComplete : null);

    /// <summary>The screen may be gone by then; its changes are still on their way.</summary>
    private IEnumerator AwaitExit(string? nodeOnError)
    {
        if (teamManagementExitTask is not { } saving)
        {
            LogWarning(nameof(TeamManagementCommandKey), $"Write {TeamManagementCommandKey.TEAM_MANAGEMENT_PREPARE_AWAIT_EXIT} before the player leaves the screen.");
            yield break;
        }
        yield return saving;
        if (saving.Result || string.IsNullOrEmpty(nodeOnError))
            yield break;
        Presenter.Jump(nodeOnError);
        Log("Error popup handled");
    }
}
