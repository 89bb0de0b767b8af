using Brindle;

namespace Nightlore;

/// <summary>Learns which steps players reach in stories.</summary>
public interface IAttributionEvents
{
    bool IsStarted { get; }
    void Send(string name, IReadOnlyDictionary<string, string> values);
}

/// <summary>Writes the steps into the log. Nothing leaves this machine.</summary>
public sealed class LoggedAttributionEvents(ILogger logger) : IAttributionEvents
{
    public bool IsStarted => true;

    public void Send(string name, IReadOnlyDictionary<string, string> values) => logger.Log("Attribution", name);
}

/// <summary><c>ATTRIBUTION StepName</c> reports that the player got here. Steps in a part of the story that is skipped are reported then.</summary>
public sealed class AttributionCommandKey : StoryCommandKeyBase
{
    public const string COMMAND_NAME = "ATTRIBUTION";

    public override string CommandName => COMMAND_NAME;

    public static string? GetEventName(DialogueCommand command) => command.ValueAt(0);
}
