/*
 * Loads and shows one list of players at a time: friends, requests or blocked ones.
 * DoListFriendsAsync is the way in, both for tabs and for the service's events; it runs a single
 * load at once and remembers what is wanted next. LoadAsync sets the buttons, fetches, builds the
 * rows and publishes them with the heading and, for friends, the windows. The events are followed
 * only between OnEntered and OnExited, and reload only the list on show.
 */
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The player's friends, who asks to become one, and who is blocked.</summary>
public sealed partial class FriendsListViewModel(FriendsService friendsService, IPopupFactory popupFactory, ILocalization localization) : VisualViewModelBase
{
    [ObservableProperty] private Task<List<FriendDetails>>? detailsAsync;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasNobody))] private List<FriendDetails>? details;
    [ObservableProperty] private bool canSort;
    [ObservableProperty] private bool searchButtonActive = true;
    [ObservableProperty] private bool acceptAllButtonActive;
    [ObservableProperty] private bool rejectAllButtonActive;
    [ObservableProperty] private FriendListType listType;

    /// <summary>Windows in the picture of the contacts' house.</summary>
    [ObservableProperty] private ListModel<FriendWindow> windows = FriendWindow.Of([]);

    /// <summary>Number of contacts and the most there may be.</summary>
    [ObservableProperty] private string heading = "";

    /// <summary>
    /// Set while the loop in DoListFriendsAsync runs. Nothing locks it, so calls are expected on
    /// one thread.
    /// </summary>
    private bool alreadyUpdatingList;

    /// <summary>The list chosen while another one was loading.</summary>
    private FriendListType wanted;

    /// <summary>The latest rows of each list.</summary>
    private readonly Dictionary<FriendListType, List<FriendDetails>> known = [];

    /// <summary>
    /// Null rows mean that none are known yet, so only a loaded, empty list counts as nobody.
    /// </summary>
    public bool HasNobody => Details is { Count: 0 };

    public override void OnEntered()
    {
        base.OnEntered();
        friendsService.OnFriendsChanged += ReloadFriends;
        friendsService.OnRequestsChanged += ReloadRequests;
        friendsService.OnBlockedChanged += ReloadBlocked;
    }

    public override void OnExited()
    {
        friendsService.OnFriendsChanged -= ReloadFriends;
        friendsService.OnRequestsChanged -= ReloadRequests;
        friendsService.OnBlockedChanged -= ReloadBlocked;
        base.OnExited();
    }

    /// <param name="forced">Whether to load a list that is already shown.</param>
    public async Task DoListFriendsAsync(FriendListType friendListType, bool forced)
    {
        if (friendListType == FriendListType.None || friendListType == ListType && !forced)
            return;
        // A running loop picks this up after its present load. Only the last choice counts: with
        // Requests and then Blocked chosen while Friends loads, just Blocked follows.
        wanted = friendListType;
        if (alreadyUpdatingList)
            return;
        alreadyUpdatingList = true;
        try
        {
            while (wanted != FriendListType.None)
            {
                var next = wanted;
                // Cleared before the load, so that a value found afterwards is a new choice; left
                // in place, it would keep the loop going forever.
                wanted = FriendListType.None;
                // Rows of another list vanish at once, while a reload of the same list keeps them
                // until the new ones are there.
                if (next != ListType)
                    Details = null;
                ListType = next;
                // The task is published first and then awaited, so bindings can follow the load
                // itself.
                await (DetailsAsync = LoadAsync(next));
            }
        }
        finally
        {
            // Also reached when a load throws; otherwise no list could be loaded again.
            alreadyUpdatingList = false;
        }
    }

    private async Task<List<FriendDetails>> LoadAsync(FriendListType type)
    {
        ShowControls(type);
        await friendsService.FetchListAsync();
        // Read after the fetch, to use what it brought. While the list is unknown the heading is
        // emptied and Details is left alone.
        if (GetEntries(type) is not { } entries)
        {
            Heading = "";
            return [];
        }
        // A null result leaves the rows known from an earlier load in place.
        if (await friendsService.DoCreateDetailsListAsync(entries, GetActions(type)) is { } fetched)
            known[type] = fetched;
        // After a failure the rows stay, except those of people who have left the list.
        var rows = known.GetValueOrDefault(type)?.FindAll(x => entries.Contains(x.Uid));
        var format = type switch
        {
            FriendListType.Requests => "FriendsRequestDetailsFormat",
            FriendListType.Blocked => "FriendsBlockedDetailsFormat",
            _ => "FriendsListDetailsFormat",
        };
        // Counts the rows on show, or the uids when no rows have ever been built for this list.
        Heading = localization.GetLocalizedString(format, "UI", rows?.Count ?? entries.Count, friendsService.MaxFriends) ?? "";
        // CanAnswerAll reads the service's request count, which the commands can't observe, so
        // they are told after each load.
        AcceptAllCommand.NotifyCanExecuteChanged();
        RejectAllCommand.NotifyCanExecuteChanged();
        if (type == FriendListType.Friends)
            Windows = FriendWindow.Of(rows ?? []);
        // Null if the first load of this list failed, which keeps HasNobody false although the
        // task yields an empty list.
        Details = rows;
        return rows ?? [];
    }

    /// <returns>Null while the server hasn't sent the list.</returns>
    private List<string>? GetEntries(FriendListType type) => type switch
    {
        FriendListType.Blocked => friendsService.Blocks?.ToList(),
        _ when !friendsService.KnowsFriends => null,
        FriendListType.Friends => [.. friendsService.Friends.Select(static x => x.Uid)],
        FriendListType.Requests => [.. friendsService.Requests.Select(static x => x.Uid)],
        _ => [],
    };

    private static FriendActionType GetActions(FriendListType type) => type switch
    {
        FriendListType.Friends => FriendActionType.DirectMessage,
        FriendListType.Requests => FriendActionType.AcceptRequest | FriendActionType.RejectRequest,
        FriendListType.Blocked => FriendActionType.Blocked,
        _ => FriendActionType.None,
    };

    private void ShowControls(FriendListType type)
    {
        SearchButtonActive = type == FriendListType.Friends;
        AcceptAllButtonActive = RejectAllButtonActive = type == FriendListType.Requests;
        CanSort = type != FriendListType.Blocked;
    }

    private void ReloadFriends() => Reload(FriendListType.Friends);

    private void ReloadRequests() => Reload(FriendListType.Requests);

    private void ReloadBlocked() => Reload(FriendListType.Blocked);

    private void Reload(FriendListType type)
    {
        // Other lists are fetched when they are chosen, so their events can be ignored. Events
        // during a load are dropped too; one raised by the load itself would otherwise start the
        // next without end.
        if (type == ListType && !alreadyUpdatingList)
            DoListFriendsAsync(type, forced: true).Forget();
    }

    [RelayCommand(CanExecute = nameof(CanAnswerAll))]
    private async Task AcceptAll()
    {
        if (await friendsService.AcceptAllFriendRequestsAsync())
            popupFactory.ShowWarningPopupOnTopForKeyAsync("FriendsRequestAcceptAllSuccess").Forget();
    }

    [RelayCommand(CanExecute = nameof(CanAnswerAll))]
    private async Task RejectAll()
    {
        if (await friendsService.RejectAllFriendRequestsAsync())
            popupFactory.ShowWarningPopupOnTopForKeyAsync("FriendsRequestRejectedAll").Forget();
    }

    private bool CanAnswerAll() => friendsService.Requests.Count > 0;
}
