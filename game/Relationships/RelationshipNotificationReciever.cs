using Nightlore.Engine;

namespace Nightlore;

/// <summary>A toast for each relationship that can be completed from now on. A tap on it leads there.</summary>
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
