using System.Collections;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>WAIT seconds, WAIT_FRAME count, WAIT_END_FRAME count.</summary>
public sealed class WaitPlaybackCommandHandler(WaitCommandKey key) : PlaybackCommandHandlerBase(key)
{
    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        routine = Presenter.StartRoutine(command.EqualsAliasName(WaitCommandKey.WAIT_FRAME) ? WaitFrames(command.ParseIntAt(0, 1))
            : command.EqualsAliasName(WaitCommandKey.WAIT_END_FRAME) ? WaitEndFrames(command.ParseIntAt(0, 1))
            : WaitSeconds(command.ParseFloatAt(0, WaitCommandKey.UsualSeconds)));
        return true;
    }

    private IEnumerator WaitSeconds(float duration)
    {
        for (var elapsed = 0f; elapsed < duration && !InterruptToken.IsCancellationRequested;)
        {
            elapsed += Presenter.Host.Time.Delta;
            yield return null;
        }
        Log($"WAIT {duration} sec.");
    }

    private IEnumerator WaitFrames(int count)
    {
        for (var i = 0; i < count; i++)
            yield return null;
        Log($"WAIT {count} frames.");
    }

    private IEnumerator WaitEndFrames(int count)
    {
        for (var i = 0; i < count; i++)
            yield return Wait.EndOfFrame();
        Log($"WAIT {count} end frames.");
    }
}
