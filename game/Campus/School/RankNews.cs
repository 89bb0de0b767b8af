using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Tells every new rank once, wherever it was earned: as soon as the player is back at a place where nothing else goes on. At home it comes with the greetings.</summary>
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

    /// <summary>Nobody has told it yet.</summary>
    public bool IsDue => player.Rank > told;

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

    /// <returns>The window, once it is there.</returns>
    public Task<RankUpView?> ShowAsync()
    {
        var before = told;
        told = player.Rank;
        return popups.ShowPinnedPopupAsync<RankUpView>(before, told);
    }

    /// <summary>What is earned meanwhile comes in one step afterwards.</summary>
    private async Task TellAsync()
    {
        isTelling = true;
        try
        {
            var quiet = 0f;
            while (player.Rank > told)
            {
                await Wait.NextFrame(leaving.Token);
                quiet = HasTime ? quiet + host.Time.Delta : 0;
                if (quiet <= SecondsOfQuiet || !host.Part<EventSystem>().IsStill || player.Rank == told)
                    continue;
                quiet = 0;
                if (await ShowAsync() is { } view)
                    await view.WaitForExitAsync();
            }
        }
        finally
        {
            isTelling = false;
        }
    }
}
