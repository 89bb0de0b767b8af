using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Logs a player in once more when the tutorial is over, which tells the presents and news that waited meanwhile.
/// It goes on when the tutorial's story has ended, and never holds anybody whose end can't be saved.
/// </summary>
public sealed class TutorialRelogin(
    PlayerDataService player, NetworkService network, IPopupFactory popups, PopupNavigation navigation, InputService input, IAttributionEvents attribution)
{
    private const string Block = nameof(NLTutorialPresenter);
    private const string CompletionEvent = "af_tutorial_completion";

    public async Task RunAsync()
    {
        while (!await TryBlockedAsync(SaveEndAsync))
        {
            if (!await popups.ShowConfirmationPopupOnTopForKeyAsync("TutorialNotSaved", "TutorialNotSavedConfirm", "TutorialNotSavedCancel"))
                return;
        }
        if (!await TryBlockedAsync(LoginAsync))
            return;
        if (player.LoginPayout is not null)
            navigation.Navigate("NewsLogin");
        attribution.Send(CompletionEvent, new Dictionary<string, string>());
    }

    private async Task<bool> TryBlockedAsync(Func<Task<bool>> work)
    {
        input.SetBlock(Block, isNetwork: true);
        try
        {
            return await work();
        }
        finally
        {
            input.RemoveBlock(Block);
        }
    }

    private async Task<bool> SaveEndAsync() => player.IsInitialTutorialDone
        || await player.SetSaveClientVariables(ClientVariable.TutorialStatus, $"{(int)TutorialStatus.EndDone}", responseHandling: ResponseHandling.None);

    private async Task<bool> LoginAsync() => await network.LoginAsync() is { IsErroredOrMaintenance: false };
}
