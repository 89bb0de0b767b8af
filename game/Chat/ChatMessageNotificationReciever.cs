using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A toast for private lines while no chat is open. It only shows the line.</summary>
public sealed class ChatMessageNotificationReciever : ToastReceiver<ChatMessageNotificationMessage>
{
    [Authored] private NotificationOverlayElement ChatMessageElement = null!;

    /// <summary>The latest line of each player.</summary>
    private readonly Dictionary<string, ChatMessageNotificationMessage> latest = [];

    protected override NotificationOverlayType Kind => NotificationOverlayType.ChatMessage;
    protected override NotificationOverlayElement Toast => ChatMessageElement;

    public override void Receive(ChatMessageNotificationMessage message)
    {
        latest[message.Uid] = message;
        base.Receive(message);
    }

    /// <summary>Of the lines that wait, only the latest of each player is shown, so that nobody holds up all other notices.</summary>
    protected override bool Prepare(ChatMessageNotificationMessage message) => latest[message.Uid] == message;
}
