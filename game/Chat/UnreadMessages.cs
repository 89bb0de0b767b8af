using Nightlore.Engine;

namespace Nightlore;

/// <summary>The number of unread messages in the rooms that raise the red dot; 0 while chat isn't available.</summary>
public sealed class UnreadMessages : WaitingCount
{
    [Inject] private ChatService? chat;

    protected override int Now => chat?.Unread ?? 0;

    protected override void Follow(Action changed)
    {
        if (chat is not null)
            chat.UnreadChanged += changed;
    }

    protected override void Leave(Action changed)
    {
        if (chat is not null)
            chat.UnreadChanged -= changed;
    }
}
