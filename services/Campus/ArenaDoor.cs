/*
 * Shuts the arena route below a required tower floor. From game start until disposal it listens
 * for navigation requests; Receive refuses one for the closed route and shows why, and leaves
 * others unanswered. The floor is read from the campus service at each check, so no state is kept
 * here.
 */
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The arena opens at a floor of the tower, whichever way one comes.</summary>
[GameService]
public sealed class ArenaDoor(CampusService campus, IPopupFactory popups, IMessenger messenger) : IDoor, IGameEntryStartAsync,
    IRecipient<CanIGoHere_NavigateRequestMessage>, IDisposable
{
    public static bool IsOpenAt(long floor) => floor >= Constants.ARENA_REQUIRED_FLOOR;

    public static void Explain(IPopupFactory popups) =>
        popups.ShowWarningPopupOnTopForKeyAsync("ArenaRequiredFloorError", args: [Constants.ARENA_REQUIRED_FLOOR], waitForClose: true).Forget();

    public void Explain() => Explain(popups);

    public Task OnGameStartAsync()
    {
        messenger.RegisterAll(this);
        return Task.CompletedTask;
    }

    public bool IsClosed(string route) => route == "Arena" && !IsOpenAt(campus.ConquestLevel);

    public void Receive(CanIGoHere_NavigateRequestMessage message)
    {
        // A request message takes one reply and throws on a second, so one that is already
        // answered is left alone.
        if (message.HasReceivedResponse || !IsClosed(message.DesiredNavigateTo))
            return;
        message.Reply(false);
        Explain();
    }

    public void Dispose() => messenger.UnregisterAll(this);
}
