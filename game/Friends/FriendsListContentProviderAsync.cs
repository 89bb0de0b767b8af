/*
 * Sorts rows of players and carries out what the buttons of a row ask for. A row calls the Do
 * methods with its player's uid, and these open the chat or a profile, or pass the wish on to the
 * friends service. The sort buttons only change two flags and apply the sort again;
 * OnSortAndFilter builds its comparison from those flags.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Rows of players with the buttons that each list offers.</summary>
[DefaultListElement(typeof(FriendsListElement))]
public sealed class FriendsListContentProviderAsync : ListContentProviderAsync<FriendDetails>
{
    [Authored(Optional = true)] private Tab? byPower;

    /// <summary>Arrow that shows the sorting direction.</summary>
    [Authored(Optional = true)] private SceneObject? arrow;
    private PopupFactory popupFactory = null!;
    private FriendsService friendsService = null!;
    private PlayerProfile player = null!;
    private bool isByPower;
    private bool isUpwards;

    [Inject]
    public void Construct(PopupFactory popups, FriendsService friends, PlayerProfile player) =>
        (popupFactory, friendsService, this.player) = (popups, friends, player);

    /// <summary>Sorts by power or by rank.</summary>
    [Wired]
    public void SortBy(Tab chosen)
    {
        isByPower = chosen == byPower;
        ApplySort();
    }

    /// <summary>Reverses the order.</summary>
    [Wired]
    public void TurnAround()
    {
        isUpwards = !isUpwards;
        // The arrow is optional; a negative y scale turns it upside down for the downward order.
        if (arrow is not null)
            arrow.Transform.LocalScale = new(1, isUpwards ? 1 : -1, 1);
        ApplySort();
    }

    /// <summary>Closes the list of friends before the chat opens.</summary>
    public Task DoDirectMessage(string uid) => ChatView.ShowAsync(popupFactory, uid, RootCanvasView as FriendsListView);

    public Task DoShowProfile(string uid) => NavigateUserProfile.NavigateAsync(uid, player, popupFactory);

    public Task DoAsk(string uid) => friendsService.AskFriendAsync(uid);

    public Task DoAcceptRequest(string uid) => TellAsync(friendsService.AcceptFriendRequestAsync(uid), "FriendsRequestAcceptSuccess");

    public Task DoRejectRequest(string uid) => TellAsync(friendsService.RejectFriendRequestAsync(uid), "FriendsRequestRejected");

    public Task DoUnblock(string uid) => TellAsync(friendsService.UnblockUserAsync(uid), "FriendsUnblockSuccess");

    /// <summary>
    /// Downwards is the initial order, and the factor -1 swaps the result: ranks 10 and 30 compare
    /// as negative, which becomes positive, so 30 comes first.
    /// </summary>
    protected override void OnSortAndFilter() =>
        DoSortFilter((a, b) => (isUpwards ? 1 : -1) * (isByPower ? a.TotalPower.CompareTo(b.TotalPower) : a.Rank.CompareTo(b.Rank)), null);

    /// <summary>
    /// The request is already running when its task arrives here. The message is a localization key
    /// and is shown only if the service answers true.
    /// </summary>
    private async Task TellAsync(Task<bool> change, string message)
    {
        if (await change)
            await popupFactory.ShowWarningPopupOnTopForKeyAsync(message);
    }
}
