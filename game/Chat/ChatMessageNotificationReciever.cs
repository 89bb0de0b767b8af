using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A toast for each private line while no chat is open. A tap on it opens the chat.</summary>
public sealed class ChatMessageNotificationReciever : ToastReceiver<ChatMessageNotificationMessage>
{
    [Authored] private NotificationOverlayElement ChatMessageElement = null!;
    [Inject] private IPopupFactory popupFactory = null!;

    protected override NotificationOverlayType Kind => NotificationOverlayType.ChatMessage;
    protected override NotificationOverlayElement Toast => ChatMessageElement;
    protected override Action Tap => OnButtonClicked;

    [Wired]
    public void OnButtonClicked() => Lead(_ => popupFactory.ShowPopupOnTopAsync<ChatView>(Duskmere.ChatRoomType.DirectChat).Forget());
}
