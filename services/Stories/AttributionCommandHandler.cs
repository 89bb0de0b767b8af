using Nightlore.Engine;

namespace Nightlore;

public sealed class AttributionCommandHandler(AttributionCommandKey key, IAttributionEvents events) : PlaybackCommandHandlerBase(key)
{
    private static readonly Dictionary<string, string> noValues = [];

    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        routine = null;
        if (AttributionCommandKey.GetEventName(command) is not { Length: > 0 } name)
        {
            Log(nameof(AttributionCommandKey), "Failed to send Attribution event. Event is empty or null", forceLog: true);
        }
        else if (Presenter.DialogueRunner.IsCatchingUp)
        {
            Resources.AttributionEvents.Remove(name);
        }
        else if (!events.IsStarted)
        {
            Log(nameof(AttributionCommandKey), $"Attribution SDK not started, Failed to send  {name}", forceLog: true);
        }
        else
        {
            events.Send(name, noValues);
            Resources.AttributionEvents.Remove(name);
        }
        return true;
    }

    /// <summary>Sends the remaining steps when the story is skipped.</summary>
    public static void SendAll(StoryEventResources resources, IAttributionEvents events)
    {
        if (!events.IsStarted)
            return;
        foreach (var name in resources.AttributionEvents)
            events.Send(name, noValues);
        resources.AttributionEvents.Clear();
    }
}
