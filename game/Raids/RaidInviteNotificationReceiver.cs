using System.Collections;
using Autofac;
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Somebody asks the player to come along. A tap leads into the room.</summary>
public sealed class RaidInviteNotificationReceiver : Component, IRecipient<RaidInviteMessage>
{
    private const float ShownSeconds = 7.5f;

    [Authored] private NotificationOverlayElement? RaidInviteElement;
    [Inject] private PopupFactory popupFactory = null!;
    [Inject] private ILifetimeScope services = null!;
    [Inject] private IMessenger messenger = null!;
    private NotificationOverlayCanvas mainOverlayCanvas = null!;
    private bool isJoining;

    public void Receive(RaidInviteMessage message) => mainOverlayCanvas.RunQueue(NotificationOverlayType.RaidInvite, () => ShowElement(message));

    [Wired]
    public async Task DoRaidJoinButtonClicked()
    {
        if (isJoining || RaidInviteElement is not { Item: RaidInviteMessage invitation } || !mainOverlayCanvas.MayLead(NotificationOverlayType.RaidInvite))
            return;
        isJoining = true;
        try
        {
            if (await services.Resolve<RaidService>().AskAsync(new() { JoinID = invitation.RaidID, JoinName = invitation.RaidName, InvitePassword = invitation.RaidPassword ?? "" }) is null)
                return;
            RaidInviteElement.Show(false);
            // Each of them finds the room when it looks again.
            if (popupFactory.FindTopPopup<RaidListView>() is { } list)
                list.DoRefresh();
            else if (popupFactory.FindTopPopup<RaidView>() is { } hub)
                hub.RefreshRaids();
            else
                await popupFactory.ShowPopupOnTopAsync<RaidView>();
        }
        finally
        {
            isJoining = false;
        }
    }

    protected override void OnCreated()
    {
        mainOverlayCanvas = GetComponent<NotificationOverlayCanvas>()!;
        messenger.RegisterAll(this);
        if (RaidInviteElement?.GetComponent<ListElementPrimaryButton>() is not { } primary)
            return;
        primary.Button.OnClick.RemoveAllListeners();
        primary.Button.OnClick.AddListener(() => DoRaidJoinButtonClicked().Forget());
    }

    protected override void OnDestroyed() => messenger.UnregisterAll(this);

    private IEnumerator ShowElement(RaidInviteMessage message)
    {
        if (RaidInviteElement is not { } toast)
            yield break;
        toast.Item = message;
        toast.Show(true);
        yield return Pause.Seconds(ShownSeconds);
        toast.Show(false);
    }
}
