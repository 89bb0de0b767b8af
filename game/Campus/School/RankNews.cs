using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Tells every new rank once, wherever it was earned: as soon as the player is back at a place where nothing else goes on.</summary>
[GameService]
public sealed class RankNews(PlayerProfile player, AccountVariables variables, IPopupFactory popups, IMessenger messenger) : IGameEntryStartAsync, IRecipient<PlayerChangedMessage>, IDisposable
{
    private const float SecondsOfQuiet = 0.6f;

    private readonly Host host = Host.Current;
    private readonly CancellationTokenSource leaving = new();
    private int told;
    private bool isTelling;

    /// <summary>A new rank is being told, or about to be.</summary>
    public bool HasNews => isTelling;

    /// <summary>Whoever is new learns first what a rank is good for.</summary>
    private bool HasTime => variables.TutorialStatus is < TutorialStatus.PrologueDone or >= TutorialStatus.EndDone && popups.GetCurrentPopup() is IQuietPlace;

    public Task OnGameStartAsync()
    {
        told = player.Rank;
        messenger.RegisterAll(this);
        return Task.CompletedTask;
    }

    public void Receive(PlayerChangedMessage message)
    {
        if (player.Rank > told && !isTelling)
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
                await Wait.Until(() => (quiet = HasTime ? quiet + host.Time.Delta : 0) > SecondsOfQuiet, leaving.Token);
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
