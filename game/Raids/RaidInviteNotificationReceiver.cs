using Autofac;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A toast for each invitation to a raid. A tap joins the room.</summary>
public sealed class RaidInviteNotificationReceiver : ToastReceiver<RaidInviteMessage>
{
    private const int MostSecondsWaiting = 120;

    [Authored] private NotificationOverlayElement RaidInviteElement = null!;
    [Inject] private PopupFactory popupFactory = null!;
    [Inject] private ILifetimeScope services = null!;
    private bool isJoining;

    protected override NotificationOverlayType Kind => NotificationOverlayType.RaidInvite;
    protected override NotificationOverlayElement Toast => RaidInviteElement;
    protected override Action Tap => () => DoRaidJoinButtonClicked().Forget();
    protected override float ShownSeconds => 7.5f;

    protected override string SenderOf(RaidInviteMessage message) => message.Message ?? "";

    /// <summary>Invitations wait until a fight is over. Whoever has waited for too long has gone on without the player.</summary>
    protected override bool Prepare(RaidInviteMessage message) => message.Utx >= CommonUtils.UnixTimeSeconds() - MostSecondsWaiting;

    [Wired]
    public async Task DoRaidJoinButtonClicked()
    {
        if (isJoining || !MayLead(out var invitation))
            return;
        isJoining = true;
        try
        {
            var raids = services.Resolve<RaidService>();
            // After a lost answer, the player sits in the room all the same.
            if (await raids.AskAsync(new()
            {
                JoinID = invitation.RaidID, JoinName = invitation.RaidName,
                InvitePassword = invitation.RaidPassword ?? ""
            }) is null
                && (popupFactory.FindTopPopup<RaidLobbyView>() is not null
                    || await raids.AskAsync(new() { GetRaids = true }, ResponseHandling.None) is not { RaidState: not null }))
            {
                return;
            }
            RaidInviteElement.Show(false);
            // These screens open the joined room when they refresh.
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
}
