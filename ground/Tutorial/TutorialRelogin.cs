using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Logs a player in once more when the tutorial is over, which tells the presents and news that waited meanwhile.
/// It goes on when the tutorial's story has ended, and never holds anybody whose end can't be saved.
/// </summary>
public sealed class TutorialRelogin(
    AccountVariables variables, LoginNews loginNews, NetworkService network, IPopupFactory popups, PopupNavigation navigation, InputService input, IAttributionEvents attribution)
{
    private const string Block = nameof(NLTutorialPresenter);
    private const string CompletionEvent = "af_tutorial_completion";

    public async Task RunAsync()
    {
        while (!await SaveEndAsync())
        {
            if (!await popups.ShowConfirmationPopupOnTopForKeyAsync("TutorialNotSaved", "TutorialNotSavedConfirm", "TutorialNotSavedCancel"))
                return;
        }
        // It blocks input by itself, but not what it may have to tell the player.
        if (await network.LoginAsync() is not { IsErroredOrMaintenance: false })
            return;
        if (loginNews.LoginPayout is not null)
            navigation.Navigate("NewsLogin");
        attribution.Send(CompletionEvent, new Dictionary<string, string>());
    }

    private async Task<bool> SaveEndAsync()
    {
        if (variables.IsInitialTutorialDone)
            return true;
        input.SetBlock(Block, isNetwork: true);
        try
        {
            return await variables.SetAsync(ClientVariable.TutorialStatus, $"{(int)TutorialStatus.EndDone}", responseHandling: ResponseHandling.None);
        }
        finally
        {
            input.RemoveBlock(Block);
        }
    }
}
