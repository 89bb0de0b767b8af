using Nightlore.Engine;

namespace Nightlore;

/// <summary>How many messages wait in the rooms that raise the red dot. Where nobody can chat, there are none.</summary>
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
