using System.Collections;
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A toast for each relationship that can be completed from now on. A tap on it leads there.</summary>
public sealed class RelationshipNotificationReciever : Component, IRecipient<RelationshipUnlockedNotificationMessage>
{
    private const float ShownSeconds = 3;

    [Authored] private NotificationOverlayElement? RelationshipElement;

    private PopupNavigation navigation = null!;
    private IMessenger messenger = null!;
    private NotificationOverlayCanvas mainOverlayCanvas = null!;

    [Inject]
    public void Construct(PopupNavigation ways, IMessenger hub) => (navigation, messenger) = (ways, hub);

    public void Receive(RelationshipUnlockedNotificationMessage message) =>
        mainOverlayCanvas.RunQueue(NotificationOverlayType.RelationshipUnlocked, () => ShowElement(message));

    [Wired]
    public void OnButtonClicked()
    {
        if (RelationshipElement is not { Item: RelationshipUnlockedNotificationMessage } toast || !mainOverlayCanvas.MayLead(NotificationOverlayType.RelationshipUnlocked))
            return;
        navigation.Navigate("Relationships");
        toast.Show(false);
    }

    protected override void OnCreated()
    {
        mainOverlayCanvas = GetComponent<NotificationOverlayCanvas>()!;
        messenger.RegisterAll(this);
        if (RelationshipElement?.GetComponent<ListElementPrimaryButton>() is not { } primary)
            return;
        primary.Button.OnClick.RemoveAllListeners();
        primary.Button.OnClick.AddListener(OnButtonClicked);
    }

    protected override void OnDestroyed() => messenger.UnregisterAll(this);

    private IEnumerator ShowElement(RelationshipUnlockedNotificationMessage message)
    {
        if (RelationshipElement is not { } toast)
            yield break;
        toast.Item = message;
        toast.Show(true);
        yield return Pause.Seconds(ShownSeconds);
        toast.Show(false);
    }
}
