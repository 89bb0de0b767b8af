namespace Nightlore;

/// <summary>The game was minimised or put to sleep, or came back.</summary>
public sealed class ApplicationPauseChangedMessage(bool paused)
{
    public bool Paused { get; } = paused;
}
