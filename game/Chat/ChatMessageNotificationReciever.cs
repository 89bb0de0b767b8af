using System.Collections;
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A toast for each private line while no chat is open. A tap on it opens the chat.</summary>
public sealed class ChatMessageNotificationReciever : Component, IRecipient<ChatMessageNotificationMessage>
{
    private const float ShownSeconds = 3;

    [Authored] private NotificationOverlayElement? ChatMessageElement;

    private IPopupFactory popupFactory = null!;
    private IMessenger messenger = null!;
    private NotificationOverlayCanvas mainOverlayCanvas = null!;

    [Inject]
    public void Construct(IPopupFactory popups, IMessenger hub) => (popupFactory, messenger) = (popups, hub);

    public void Receive(ChatMessageNotificationMessage message) => AddNotification(message);

    public void AddNotification(ChatMessageNotificationMessage message) =>
        mainOverlayCanvas.RunQueue(NotificationOverlayType.ChatMessage, () => ShowElement(message));

    [Wired]
    public void OnButtonClicked()
    {
        if (!mainOverlayCanvas.MayLead(NotificationOverlayType.ChatMessage))
            return;
        popupFactory.ShowPopupOnTopAsync<ChatView>(Duskmere.ChatRoomType.DirectChat).Forget();
        ChatMessageElement?.Show(false);
    }

    protected override void OnCreated()
    {
        mainOverlayCanvas = GetComponent<NotificationOverlayCanvas>()!;
        messenger.RegisterAll(this);
        if (ChatMessageElement?.GetComponent<ListElementPrimaryButton>() is not { } primary)
            return;
        primary.Button.OnClick.RemoveAllListeners();
        primary.Button.OnClick.AddListener(OnButtonClicked);
    }

    protected override void OnDestroyed() => messenger.UnregisterAll(this);

    private IEnumerator ShowElement(ChatMessageNotificationMessage message)
    {
        if (ChatMessageElement is not { } toast)
            yield break;
        toast.Item = message;
        toast.Show(true);
        yield return Pause.Seconds(ShownSeconds);
        toast.Show(false);
    }
}
