using Nightlore.Engine;

namespace Nightlore;

/// <summary>How many messages wait in the rooms that raise the red dot.</summary>
public sealed class UnreadMessages : WaitingCount
{
    [Inject] private ChatService chat = null!;

    protected override int Now => chat.Unread;

    protected override void Follow(Action changed) => chat.UnreadChanged += changed;

    protected override void Leave(Action changed) => chat.UnreadChanged -= changed;
}
