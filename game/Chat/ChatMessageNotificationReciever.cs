using Nightlore.Engine;

namespace Nightlore;

/// <summary>A toast for private lines while no chat is open. It only shows the line.</summary>
public sealed class ChatMessageNotificationReciever : ToastReceiver<ChatMessageNotificationMessage>
{
    [Authored] private NotificationOverlayElement ChatMessageElement = null!;

    protected override NotificationOverlayType Kind => NotificationOverlayType.ChatMessage;
    protected override NotificationOverlayElement Toast => ChatMessageElement;
    protected override string SenderOf(ChatMessageNotificationMessage message) => message.Uid;
}
