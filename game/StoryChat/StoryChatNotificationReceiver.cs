/*
 * Shows a toast for each chat message that arrives through the messenger, from this component's
 * creation until its destruction. Receive puts a routine into the overlay canvas's queue; the
 * routine fills the toast, shows it for three seconds and hides it.
 */
using System.Collections;
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A toast for each message that somebody of the school writes. A tap on it opens the chat.</summary>
public sealed class StoryChatNotificationReceiver : Component, IRecipient<StoryChatMessageNotificationMessage>
{
    private const float ShownSeconds = 3;

    [Authored] private NotificationOverlayElement StoryChatElement = null!;
    private IPopupFactory popupFactory = null!;
    private IMessenger messenger = null!;
    private NotificationOverlayCanvas mainOverlayCanvas = null!;
    private string? chatName;

    [Inject]
    public void Construct(IPopupFactory popups, IMessenger hub) => (popupFactory, messenger) = (popups, hub);

    /// <summary>
    /// The message travels with the lambda, and chatName changes only when the routine runs, so a
    /// tap opens the chat of the toast on screen and not of one still queued.
    /// </summary>
    public void Receive(StoryChatMessageNotificationMessage message) => mainOverlayCanvas.RunQueue(NotificationOverlayType.StoryChatMessage, () => ShowElement(message));

    [Wired]
    public void OnButtonClicked()
    {
        if (!mainOverlayCanvas.MayLead(NotificationOverlayType.StoryChatMessage))
            return;
        popupFactory.ShowPopupOnTopAsync<StoryChatView>(chatName).Forget();
        StoryChatElement.Show(false);
    }

    protected override void OnCreated()
    {
        // The canvas must sit on the same object. It is fetched before registering because Receive
        // uses it.
        mainOverlayCanvas = GetComponent<NotificationOverlayCanvas>()!;
        messenger.RegisterAll(this);
    }

    protected override void OnDestroyed() => messenger.UnregisterAll(this);

    private IEnumerator ShowElement(StoryChatMessageNotificationMessage message)
    {
        (chatName, StoryChatElement.Item) = (message.ChatName, message);
        StoryChatElement.Show(true);
        yield return Pause.Seconds(ShownSeconds);
        StoryChatElement.Show(false);
    }
}
