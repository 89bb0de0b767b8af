using Nightlore.Engine;

namespace Nightlore;

/// <summary>A toast for each reminder that comes while the player looks at the game.</summary>
public sealed class ReminderNotificationReceiver : ToastReceiver<ReminderMessage>
{
    [Authored] private NotificationOverlayElement ReminderElement = null!;

    protected override NotificationOverlayType Kind => NotificationOverlayType.ServerNotification;
    protected override NotificationOverlayElement Toast => ReminderElement;
    protected override float ShownSeconds => 4;
}
