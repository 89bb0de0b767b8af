using System.Collections;
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A toast for each reminder that comes while the player looks at the game.</summary>
public sealed class ReminderNotificationReceiver : Component, IRecipient<ReminderMessage>
{
    private const float ShownSeconds = 4;

    [Authored] private NotificationOverlayElement ReminderElement = null!;
    [Inject] private IMessenger messenger = null!;
    private NotificationOverlayCanvas mainOverlayCanvas = null!;

    public void Receive(ReminderMessage message) => mainOverlayCanvas.RunQueue(NotificationOverlayType.ServerNotification, () => ShowElement(message));

    protected override void OnCreated()
    {
        mainOverlayCanvas = GetComponent<NotificationOverlayCanvas>()!;
        messenger.RegisterAll(this);
    }

    protected override void OnDestroyed() => messenger.UnregisterAll(this);

    private IEnumerator ShowElement(ReminderMessage message)
    {
        ReminderElement.Item = message;
        ReminderElement.Show(true);
        yield return Pause.Seconds(ShownSeconds);
        ReminderElement.Show(false);
    }
}
