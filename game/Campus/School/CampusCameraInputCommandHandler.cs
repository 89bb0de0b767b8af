using Nightlore.Engine;

namespace Nightlore;

public sealed class CampusCameraInputCommandHandler(CampusCameraInputCommandKey key, CampusPlayback playback) : TutorialScreenHandler(key, playback)
{
    private CampusView View => playback.View;

    /// <summary>Runs a command once the island has been loaded.</summary>
    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        routine = WaitFor(() => View.Controller is { IsInitialized: true }, () => Run(command));
        return true;
    }

    private void Run(DialogueCommand command)
    {
        switch (command.Alias.ToUpperInvariant())
        {
            case CampusCameraInputCommandKey.LOOK_AT: LookAt(command, command.ValueAt(0) ?? ""); break;
            case CampusCameraInputCommandKey.POINT_AT: View.PointAtClassroomm(command.ValueAt(0)); break;
            case CampusCameraInputCommandKey.STOP_POINT_AT: View.HidePointer(); break;
            case CampusCameraInputCommandKey.SET_TARGET: SetTarget(command, command.ValueForKey("target") ?? ""); break;
            case CampusCameraInputCommandKey.CLEAR_TARGET:
                View.HidePointer();
                View.ClearTarget();
                break;
            case CampusCameraInputCommandKey.ENABLE_MOVEMENT: View.EnableMovementInput(); break;
            case CampusCameraInputCommandKey.DISABLE_MOVEMENT: View.DisableMovementInput(); break;
        }
    }

    private void SetTarget(DialogueCommand command, string name)
    {
        View.SetTarget(name);
        View.HidePointer();
        if (name.Length == 0)
            return;
        View.PointAtClassroomm(name);
        LookAt(command, name);
    }

    private void LookAt(DialogueCommand command, string name)
    {
        if (command.ValueForKey("zoom") is not null)
            View.LookAt(name, command.ParseFloatForKey("zoom"));
        else
            View.LookAt(name);
    }
}
