/*
 * Supplies the live length of the request list to the base counter and ties the base's callback to
 * the friends service's change event.
 */
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The number of open friend requests.</summary>
public sealed class PendingRequests : WaitingCount
{
    [Inject] private FriendsService friends = null!;

    protected override int Now => friends.Requests.Count;

    protected override void Follow(Action changed) => friends.OnRequestsChanged += changed;

    protected override void Leave(Action changed) => friends.OnRequestsChanged -= changed;
}
