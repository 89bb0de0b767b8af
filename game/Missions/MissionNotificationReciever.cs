using Nightlore.Engine;

namespace Nightlore;

/// <summary>A toast about a finished mission.</summary>
public sealed class MissionNotificationOverlayElement : NotificationOverlayElement
{
    public string DescriptionKey => (Item as MissionClaimedMessage)?.DescriptionKey ?? "";

    protected override void HandleAfterItemChanged(INotificationOverlayMessage? old, INotificationOverlayMessage? value)
    {
        base.HandleAfterItemChanged(old, value);
        OnPropertyChanged(nameof(DescriptionKey));
    }
}

/// <summary>Shows a toast when a mission can be claimed. A tap on it opens the missions.</summary>
public sealed class MissionNotificationReciever : ToastReceiver<MissionClaimedMessage>
{
    [Authored] private NotificationOverlayElement MissionsElement = null!;
    [Inject] private PopupNavigation navigation = null!;
    [Inject] private PopupFactory popupFactory = null!;

    protected override NotificationOverlayType Kind => NotificationOverlayType.MissionClaimed;
    protected override NotificationOverlayElement Toast => MissionsElement;
    protected override Action Tap => OnMissionButtonClicked;

    /// <summary>Drops the toast if others are waiting. Nothing is lost, since the mission can still be claimed.</summary>
    public override void AddNotification(MissionClaimedMessage message)
    {
        if (!AlreadyQueued)
            base.AddNotification(message);
    }

    [Wired]
    public void OnMissionButtonClicked() => Lead(x => navigation.Navigate("Missions", [x.MissionType]));

    protected override bool Prepare(MissionClaimedMessage message) => popupFactory.FindTopPopup<MissionView>() is null;
}
