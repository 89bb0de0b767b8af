using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Logs the player in again when the tutorial is over, which brings the presents and news that waited meanwhile.
/// It outlives the tutorial's story, and lets the player go on when the last step can't be saved.
/// </summary>
[GameService]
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
        // The login blocks input by itself, but not its own error messages.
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
