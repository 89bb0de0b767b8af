using System.Collections;
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A toast that says what has been done.</summary>
public sealed class MissionNotificationOverlayElement : NotificationOverlayElement
{
    public string DescriptionKey => (Item as MissionClaimedMessage)?.DescriptionKey ?? "";

    protected override void HandleAfterItemChanged(INotificationOverlayMessage? old, INotificationOverlayMessage? value)
    {
        base.HandleAfterItemChanged(old, value);
        OnPropertyChanged(nameof(DescriptionKey));
    }
}

/// <summary>Shows a toast for a mission that can be claimed. A tap on it opens the missions.</summary>
public sealed class MissionNotificationReciever : Component, IRecipient<MissionClaimedMessage>
{
    private const float ShownSeconds = 3;

    [Authored] private NotificationOverlayElement? MissionsElement;

    private PopupNavigation navigation = null!;
    private PopupFactory popupFactory = null!;
    private IMessenger messenger = null!;
    private NotificationOverlayCanvas mainOverlayCanvas = null!;

    [Inject]
    public void Construct(PopupNavigation ways, PopupFactory popups, IMessenger hub) => (navigation, popupFactory, messenger) = (ways, popups, hub);

    public void Receive(MissionClaimedMessage message) => AddNotification(message);

    /// <summary>Others go first; a mission stays claimable, so nothing is lost.</summary>
    public void AddNotification(MissionClaimedMessage message)
    {
        if (!mainOverlayCanvas.AlreadyQueued)
            mainOverlayCanvas.RunQueue(NotificationOverlayType.MissionClaimed, () => ShowElement(message));
    }

    public IEnumerator ShowElement(INotificationOverlayMessage message)
    {
        if (message is not MissionClaimedMessage || MissionsElement is not { } toast || popupFactory.FindTopPopup<MissionView>() is not null)
            yield break;
        toast.Item = message;
        toast.Show(true);
        yield return Pause.Seconds(ShownSeconds);
        toast.Show(false);
    }

    [Wired]
    public void OnMissionButtonClicked()
    {
        if (MissionsElement is not { Item: MissionClaimedMessage message } toast || !mainOverlayCanvas.MayLead(NotificationOverlayType.MissionClaimed))
            return;
        navigation.Navigate("Missions", [message.MissionType]);
        toast.Show(false);
    }

    protected override void OnCreated()
    {
        mainOverlayCanvas = GetComponent<NotificationOverlayCanvas>()!;
        messenger.RegisterAll(this);
        if (MissionsElement?.GetComponent<ListElementPrimaryButton>() is not { } primary)
            return;
        primary.Button.OnClick.RemoveAllListeners();
        primary.Button.OnClick.AddListener(OnMissionButtonClicked);
    }

    protected override void OnDestroyed() => messenger.UnregisterAll(this);
}
