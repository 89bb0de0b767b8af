using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A view model that shows owned items, or what the player can pay.</summary>
public interface IFollowsOwned
{
    /// <summary>A gift, another device or a step on the screen itself has changed it.</summary>
    void OnOwnedChanged();
}

/// <summary>Lets the screen on top, and one beside it, look again whenever the player owns something else. Those below look when they come back.</summary>
[GameService]
public sealed class OwnedFollower(PopupFactory popups, IMessenger messenger) : IGameEntryStartAsync, IRecipient<OwnedChangedMessage>, IDisposable
{
    public Task OnGameStartAsync()
    {
        messenger.Register(this);
        return Task.CompletedTask;
    }

    public void Receive(OwnedChangedMessage message)
    {
        var (top, beside) = (popups.GetCurrentPopup().Live(), popups.ListPopup);
        Tell(top);
        if (!ReferenceEquals(top, beside))
            Tell(beside);

        static void Tell(IVisualCanvasBase? popup) => (popup?.ViewModelHandle as IFollowsOwned)?.OnOwnedChanged();
    }

    public void Dispose() => messenger.Unregister<OwnedChangedMessage>(this);
}
