using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows a toast when a relationship can be completed. A tap on it opens the relationships.</summary>
public sealed class RelationshipNotificationReciever : ToastReceiver<RelationshipUnlockedNotificationMessage>
{
    [Authored] private NotificationOverlayElement RelationshipElement = null!;
    [Inject] private PopupNavigation navigation = null!;

    protected override NotificationOverlayType Kind => NotificationOverlayType.RelationshipUnlocked;
    protected override NotificationOverlayElement Toast => RelationshipElement;
    protected override Action Tap => OnButtonClicked;

    [Wired]
    public void OnButtonClicked() => Lead(_ => navigation.Navigate("Relationships"));
}
