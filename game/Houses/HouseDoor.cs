using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The player waits at fewer doors than before.</summary>
public sealed record KnocksChangedMessage;

/// <summary>A screen that is only for those who live in the house.</summary>
public interface IHouseRoom;

/// <summary>Whoever is let in stands in the house at once, and whoever is put out before it: as soon as nothing else lies above its screens.</summary>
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
        messenger.Register<HouseDoor, HouseDeclinedMessage>(this, static (x, shut) => x.Forget(y => y == shut.House));
        popups.OnStackChanged += FollowStack;
        return Task.CompletedTask;
    }

    public void Dispose()
    {
        messenger.UnregisterAll(this);
        popups.OnStackChanged -= FollowStack;
    }

    /// <summary>Whoever was let in or put out may knock anywhere again.</summary>
    private void Follow()
    {
        Forget(static _ => true);
        GoThroughAsync().Forget();
    }

    private void Forget(Predicate<string> isOver)
    {
        if (houses.Knocked.RemoveWhere(isOver) > 0)
            messenger.Send(new KnocksChangedMessage());
    }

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
