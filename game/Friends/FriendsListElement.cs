/*
 * Presents one player in a list and decides which buttons the row offers. Apart from the profile,
 * a button needs its flag in the item's ActionType; messaging and asking also depend on the
 * friends service, so the row follows that service's events while it has an item. A press goes
 * through Run to the list's content provider, which does the work.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed class FriendsListElement : ListElementT<FriendDetails>
{
    private FriendsListContentProviderAsync? Provider => ContentProvider as FriendsListContentProviderAsync;

    /// <summary>
    /// Without a friends service nobody counts as blocked and messaging stays possible, whereas
    /// asking requires the service.
    /// </summary>
    public bool CanMessage => Offers(FriendActionType.DirectMessage) && Item?.FriendService?.IsBlocked(Item.Uid) != true;
    public bool CanAsk => Offers(FriendActionType.Ask) && Item?.FriendService is { } friends && !friends.IsBlocked(Item.Uid)
        && !friends.IsFriend(Item.Uid) && !friends.IsAsking(Item.Uid);
    public bool CanAccept => Offers(FriendActionType.AcceptRequest);
    public bool CanReject => Offers(FriendActionType.RejectRequest);
    public bool CanUnblock => Offers(FriendActionType.Blocked);
    public bool HasHouse => !string.IsNullOrEmpty(Item?.House);
    public string? Character => Item?.FavoriteMob?.CharacterName;

    [Wired]
    public void HandleShowProfile() => Run(static (list, uid) => list.DoShowProfile(uid));

    [Wired]
    public void HandleDirectMessage() => Run(static (list, uid) => list.DoDirectMessage(uid));

    [Wired]
    public void HandleAsk() => Run(static (list, uid) => list.DoAsk(uid));

    [Wired]
    public void HandleRejectRequest() => Run(static (list, uid) => list.DoRejectRequest(uid));

    [Wired]
    public void HandleAcceptRequest() => Run(static (list, uid) => list.DoAcceptRequest(uid));

    [Wired]
    public void HandleUnblock() => Run(static (list, uid) => list.DoUnblock(uid));

    protected override void OnBindingDestroyed()
    {
        // Otherwise the service would go on calling a row whose binding is gone.
        Item?.FriendService?.OnBlockedChanged -= FollowOthers;
        Item?.FriendService?.OnFriendsChanged -= FollowOthers;
        base.OnBindingDestroyed();
    }

    protected override void HandleAfterItemChanged(FriendDetails? old, FriendDetails? value)
    {
        base.HandleAfterItemChanged(old, value);
        // The old item is released before the new one is followed, so the handler stays attached
        // just once even when both share a service.
        old?.FriendService?.OnBlockedChanged -= FollowOthers;
        old?.FriendService?.OnFriendsChanged -= FollowOthers;
        value?.FriendService?.OnBlockedChanged += FollowOthers;
        value?.FriendService?.OnFriendsChanged += FollowOthers;
        // These are computed from Item and have no setter of their own to announce them.
        foreach (var name in new[] { nameof(CanMessage), nameof(CanAsk), nameof(CanAccept), nameof(CanReject),
            nameof(CanUnblock), nameof(HasHouse), nameof(Character) })
        {
            OnPropertyChanged(name);
        }
    }

    /// <summary>The player may ask or block somebody on the profile that a row opens, and whoever was asked may answer.</summary>
    private void FollowOthers()
    {
        // Of the row's properties only these two read the service's state; the rest depend on the
        // item alone.
        OnPropertyChanged(nameof(CanMessage));
        OnPropertyChanged(nameof(CanAsk));
    }

    /// <summary>
    /// Flags can be combined: AcceptRequest | RejectRequest offers both answers. A row without an
    /// item offers nothing.
    /// </summary>
    private bool Offers(FriendActionType action) => Item?.ActionType.HasFlag(action) == true;

    private void Run(Func<FriendsListContentProviderAsync, string, Task> action)
    {
        // Does nothing without the right kind of list, an item or a uid that isn't empty.
        if (Provider is { } list && Item is { Uid.Length: > 0 } person)
            action(list, person.Uid).Forget();
    }
}
