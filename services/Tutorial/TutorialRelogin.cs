using Brindle;
using Duskmere;

namespace Nightlore;

/// <summary>Notes on the device that the tour is over. The feature that looks after the device implements it.</summary>
public interface ITutorialRecord
{
    void LogTutorialComplete();
}

/// <summary>
/// Logs the player in again when the tutorial is over, which brings the presents and news that waited meanwhile.
/// It outlives the tutorial's story, and lets the player go on when the last step can't be saved.
/// </summary>
[GameService]
public sealed class TutorialRelogin(
    AccountVariables variables, LoginNews loginNews, NetworkService network, IPopupFactory popups, PopupNavigation navigation,
    InputService input, IEnumerable<ITutorialRecord> records)
{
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
        foreach (var record in records)
            record.LogTutorialComplete();
    }

    private async Task<bool> SaveEndAsync()
    {
        if (variables.IsInitialTutorialDone)
            return true;
        using (input.Block(nameof(NLTutorialPresenter), network: true))
            return await variables.SetAsync(ClientVariable.TutorialStatus, $"{(int)TutorialStatus.EndDone}", responseHandling: ResponseHandling.None);
    }
}
