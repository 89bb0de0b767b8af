using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Marks a screen that only members of a house may see.</summary>
public interface IHouseRoom;

/// <summary>Replaces the house's screens when the player has joined or left a house, as soon as one of them is on top.</summary>
[GameService]
public sealed class HouseDoor(IPopupFactory popups, IMessenger messenger, HouseMembership house, HouseService houses) : IGameEntryStartAsync, IDisposable
{
    private bool isGoing;

    private bool IsElsewhere => popups.GetCurrentPopup() switch
    {
        HouseView { Home: { } home } => home != (house.Guild?.Gid ?? ""),
        IHouseRoom => house.Guild is null,
        _ => false,
    };

    public Task OnGameStartAsync()
    {
        messenger.Register<HouseDoor, HouseChangedMessage>(this, static (x, _) => x.Follow());
        messenger.Register<HouseDoor, HouseDeclinedMessage>(this, static (x, shut) => x.Forget(shut.House));
        popups.OnStackChanged += FollowStack;
        return Task.CompletedTask;
    }

    public void Dispose()
    {
        messenger.UnregisterAll(this);
        popups.OnStackChanged -= FollowStack;
    }

    /// <summary>A change of house ends all pending applications.</summary>
    private void Follow()
    {
        houses.ForgetKnocks(static _ => true);
        GoThroughAsync().Forget();
    }

    private void Forget(string house) => houses.ForgetKnocks(x => x == house);

    private void FollowStack() => GoThroughAsync().Forget();

    private async Task GoThroughAsync()
    {
        if (isGoing || !IsElsewhere)
            return;
        isGoing = true;
        try
        {
            await popups.ChangeToPopupAsync<HouseView>();
        }
        finally
        {
            isGoing = false;
        }
    }
}
