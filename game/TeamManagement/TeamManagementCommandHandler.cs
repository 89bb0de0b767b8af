using System.Collections;
using Nightlore.Engine;

namespace Nightlore;

public sealed class TeamManagementCommandHandler(
    TeamManagementCommandKey key, TeamManagementView view, TeamService teamService) : TutorialScreenHandler(key, view)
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
            LogWarning(nameof(TeamManagementCommandKey),
                $"Write {TeamManagementCommandKey.TEAM_MANAGEMENT_PREPARE_AWAIT_EXIT} before the player leaves the screen.");
            yield break;
        }
        yield return saving;
        if (saving.Result || string.IsNullOrEmpty(nodeOnError))
            yield break;
        Presenter.Jump(nodeOnError);
        Log("Error popup handled");
    }
}
