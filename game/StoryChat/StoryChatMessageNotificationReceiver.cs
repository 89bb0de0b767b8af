using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A toast for each message that somebody of the school writes. A tap on it opens the chat.</summary>
public sealed class StoryChatNotificationReceiver : ToastReceiver<StoryChatMessageNotificationMessage>
{
    [Authored] private NotificationOverlayElement StoryChatElement = null!;
    [Inject] private IPopupFactory popupFactory = null!;

    protected override NotificationOverlayType Kind => NotificationOverlayType.StoryChatMessage;
    protected override NotificationOverlayElement Toast => StoryChatElement;
    protected override Action Tap => OnButtonClicked;

    [Wired]
    public void OnButtonClicked() => Lead(x => popupFactory.ShowPopupOnTopAsync<StoryChatView>(x.ChatName).Forget());
}
