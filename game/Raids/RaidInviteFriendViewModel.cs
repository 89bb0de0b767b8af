using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Contacts and house members whose game is running, in the order in which they answer.</summary>
public sealed partial class RaidInviteFriendViewModel(
    NetworkService network, TopicCacheService topics, PlayerProfile player, RaidService raids) : VisualViewModelBase, ITopicCacheListener
{
    private const double SecondsToAnswer = 2;

    private readonly List<string> answered = [];
    private List<HouseMemberViewModel>? pendingFriends;

    [ObservableProperty] private List<HouseMemberViewModel> friends = [];
    [ObservableProperty] private bool isAsking = true;

    /// <summary>Nobody has answered. After a failure this isn't known.</summary>
    [ObservableProperty] private bool showListEmpty;

    /// <summary>Raised when an invitation was sent.</summary>
    public event Action? Invited;

    private string Topic => CacheAndStreamConstants.DirectToUserStreamKey(player.Uid!);

    public async Task InitializeAsync()
    {
        topics.RegisterTopicListener(Topic, this);
        pendingFriends = await FindFriendsAsync();
        if (pendingFriends is not null)
        {
            Show();
            var until = Host.Current.Time.Seconds + SecondsToAnswer;
            if (pendingFriends.Count > 0)
                await Wait.Until(() => Friends.Count > 0 || Host.Current.Time.Seconds >= until);
            ShowListEmpty = Friends.Count == 0;
        }
        IsAsking = false;
    }

    public override void OnViewModelDestroyed()
    {
        base.OnViewModelDestroyed();
        topics.UnregisterTopicListener(Topic, this);
    }

    public void OnStreamPacket(string topic, StreamPacket packet)
    {
        if (packet.AckFrom is not { } uid || answered.Contains(uid))
            return;
        answered.Add(uid);
        Show();
    }

    public void OnTopicError(string topic, string errorMessage) { }

    public void OnTopicSubscriptionError(string topic, string errorMessage) { }

    public Task OnTopicSubscriptionSuccessAsync(string topic) => Task.CompletedTask;

    [RelayCommand(CanExecute = nameof(CanInvite))]
    private async Task InviteFriend(HouseMemberViewModel friend)
    {
        var reply = await network.Do(new RaidRequest { Invite = friend.UserData.Uid }).FetchAsync<RaidResponse>();
        if (reply is { IsErroredOrMaintenance: false })
        {
            Invited?.Invoke();
        }
        else if (reply?.ExpectedErrorKey == APIExceptionConstants.RAID_INVITE_MAX_WINS)
        {
            raids.MarkFriendAsRaidDone(friend.UserData.Uid!);
            pendingFriends = [.. pendingFriends!.Select(x => x == friend ? x.Copy() : x)];
            Show();
        }
    }

    private bool CanInvite(HouseMemberViewModel? friend) => friend is not null && !raids.IsFriendRaidDone(friend.UserData.Uid!);

    /// <returns>Null after a failure, which the player has seen.</returns>
    private async Task<List<HouseMemberViewModel>?> FindFriendsAsync()
    {
        if (await network.Do(new FriendRequest { ListRaid = true }).FetchForPageAsync<FriendResponse>() is not { } answer)
            return null;
        if (answer.FoundUsers is not { Count: > 0 } found)
            return [];
        var reply = await network.FetchPeopleAsync(found);
        return reply is null ? null : [.. (reply.Incidentals.Users ?? []).Where(x => found.Contains(x.Uid!)).DistinctBy(static x => x.Uid)
            .Select(x => new HouseMemberViewModel(x, null, reply.TotalPowers?.GetValueOrDefault(x.Uid!) ?? 0, raids.Now))];
    }

    private void Show()
    {
        if (pendingFriends is null)
            return;
        Friends = [.. answered.Select(x => pendingFriends.Find(y => y.UserData.Uid == x)).OfType<HouseMemberViewModel>()];
        ShowListEmpty &= Friends.Count == 0;
    }
}
