/*
 * Turns the chosen tab into the list that the view model loads, starting on opening with the
 * current tab, or the list tab if there is none.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public enum FriendListType
{
    None,
    Friends,
    Requests,
    Blocked,
    Search,
}

public sealed class FriendsListView : UICanvasComponentView<FriendsListViewModel>
{
    [Authored] private TabsGroup m_TabsGroup = null!;
    [Authored] private Tab m_ListTab = null!;
    [Authored] private Tab m_RequestTab = null!;
    [Authored] private Tab m_BlockedTab = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    /// <summary>
    /// Not forced, so choosing the tab that is already shown loads nothing.
    /// </summary>
    [Wired]
    public void DoChangeList(Tab chosen) => ViewModel.DoListFriendsAsync(TypeOf(chosen), forced: false).Forget();

    protected override void OnViewInitialize(object?[]? userObjects) => DoChangeList(m_TabsGroup.CurrentTab ?? m_ListTab);

    /// <summary>
    /// Any tab besides those for requests and blocked players means Friends.
    /// </summary>
    private FriendListType TypeOf(Tab? tab)
    {
        if (tab == m_RequestTab)
            return FriendListType.Requests;
        return tab == m_BlockedTab ? FriendListType.Blocked : FriendListType.Friends;
    }
}
