using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A screen that is only for those who live in the house.</summary>
public interface IHouseRoom;

/// <summary>Whoever is let in stands in the house at once, and whoever is put out before it: as soon as nothing else lies above its screens.</summary>
[GameService]
public sealed class HouseDoor(IPopupFactory popups, IMessenger messenger, PlayerDataService player) : IGameEntryStartAsync, IDisposable
{
    private bool isGoing;

    private bool IsElsewhere => popups.GetCurrentPopup() switch
    {
        HouseView { Home: { } home } => home != (player.Guild?.Gid ?? ""),
        IHouseRoom => player.Guild is null,
        _ => false,
    };

    public Task OnGameStartAsync()
    {
        messenger.Register<HouseDoor, HouseChangedMessage>(this, static (x, _) => x.GoThroughAsync().Forget());
        popups.OnStackChanged += FollowStack;
        return Task.CompletedTask;
    }

    public void Dispose()
    {
        messenger.UnregisterAll(this);
        popups.OnStackChanged -= FollowStack;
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
