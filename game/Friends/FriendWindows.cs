using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A window in the picture of the contacts' house, lit when a contact lives there.</summary>
/// <param name="Friend">Null for windows without a contact.</param>
public sealed record FriendWindow(FriendDetails? Friend)
{
    public const int Count = 12;

    public bool IsLivedIn => Friend is not null;
    public Monster? Person => Friend?.FavoriteMob;

    /// <summary>Contacts who were online last come first.</summary>
    public static ListModel<FriendWindow> Of(IEnumerable<FriendDetails> friends)
    {
        var windows = friends.Select(static x => new FriendWindow(x)).OrderByDescending(static x => x.Friend?.User?.LastLogin).Take(Count).ToList();
        while (windows.Count < Count)
            windows.Add(new((FriendDetails?)null));
        // Seven and twelve share no factor, so this spreads the lit windows over the picture.
        return new([.. Enumerable.Range(0, Count).Select(x => windows[x * 7 % Count])]);
    }
}

public sealed class FriendWindowElement : ListElementT<FriendWindow>
{
    [Wired]
    public void DoShow()
    {
        if (Item?.Friend is { } friend && ContentProvider is FriendWindowList list)
            list.ShowAsync(friend.Uid).Forget();
    }
}

[DefaultListElement(typeof(FriendWindowElement))]
public sealed class FriendWindowList : ListModelContentProvider<FriendWindow>
{
    [Inject] private IPopupFactory popups = null!;
    [Inject] private PlayerProfile player = null!;

    public Task ShowAsync(string uid) => NavigateUserProfile.NavigateAsync(uid, player, popups);
}
