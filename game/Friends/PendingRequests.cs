using Nightlore.Engine;

namespace Nightlore;

/// <summary>How many ask whether they may be friends.</summary>
public sealed class PendingRequests : WaitingCount
{
    [Inject] private FriendsService friends = null!;

    protected override int Now => friends.Requests.Count;

    protected override void Follow(Action changed) => friends.OnRequestsChanged += changed;

    protected override void Leave(Action changed) => friends.OnRequestsChanged -= changed;
}
