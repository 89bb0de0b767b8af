using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Tells every new rank once, wherever it was earned: as soon as the player is back at a place where nothing else goes on.</summary>
[GameService]
public sealed class RankNews(
    PlayerProfile player, AccountVariables variables, IPopupFactory popups, IMessenger messenger)
    : IGameEntryStartAsync, IRecipient<PlayerChangedMessage>, IDisposable
{
    private const float SecondsOfQuiet = 3;

    private readonly Host host = Host.Current;
    private readonly CancellationTokenSource leaving = new();
    private int told;
    private bool isTelling;

    /// <summary>A new rank is being told, or about to be.</summary>
    public bool HasNews => isTelling;

    private bool HasTime => !variables.IsBeingShownRound && popups.GetCurrentPopup() is IQuietPlace { IsBusy: false };

    public Task OnGameStartAsync()
    {
        told = player.Rank;
        messenger.RegisterAll(this);
        return Task.CompletedTask;
    }

    public void Receive(PlayerChangedMessage message)
    {
        // Whoever is shown round has seen these ranks at home long before there is time to tell them.
        if (variables.IsBeingShownRound)
            told = player.Rank;
        else if (player.Rank > told && !isTelling)
            TellAsync().Forget();
    }

    public void Dispose()
    {
        messenger.UnregisterAll(this);
        leaving.Cancel();
    }

    /// <summary>What is earned meanwhile comes in one step afterwards.</summary>
    private async Task TellAsync()
    {
        isTelling = true;
        try
        {
            while (player.Rank > told)
            {
                var quiet = 0f;
                await Wait.Until(() =>
                {
                    quiet = HasTime ? quiet + host.Time.Delta : 0;
                    return quiet > SecondsOfQuiet && host.Part<EventSystem>().IsStill;
                }, leaving.Token);
                var before = told;
                told = player.Rank;
                if (await popups.ShowPinnedPopupAsync<RankUpView>(before, told) is { } view)
                    await view.WaitForExitAsync();
            }
        }
        finally
        {
            isTelling = false;
        }
    }
}
