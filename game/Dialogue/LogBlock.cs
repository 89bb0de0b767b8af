using Nightlore.Engine;

namespace Nightlore;

/// <summary>Keeps a story's log shut for one part of its screen, however often that asks.</summary>
public sealed class LogBlock(DialoguePlaybackBase holder)
{
    private DialogueScriptPlaybackLogView? blocked;

    public void Set(bool on)
    {
        if (on == blocked is not null)
            return;
        if (on)
            blocked = holder.Presenter.Live()?.GetPlaybackView<DialogueScriptPlaybackLogView>();
        if (blocked.Live() is { } log)
            log.LogBlocked += on ? 1 : -1;
        if (!on)
            blocked = null;
    }
}
