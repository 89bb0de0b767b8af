/*
 * Shows network failures as warning popups: one for maintenance, one for generic errors chosen by
 * number, and one for the error that a response carries. Each path first waits for its turn at a
 * shared semaphore, so failures that arrive together do not open their popups at once.
 */
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class NetworkService
{
    private readonly FrameTaskSemaphoreSlim showingErrorMessageSemaphore = new();

    public Task ShowGenericNetworkErrorAsync(GenericNetworkErrors error, IList<object>? args = null) => ShowNetworkErrorAsync(error, args);

    public async Task ShowNetworkErrorAsync(GenericNetworkErrors error, IList<object>? args = null)
    {
        await WaitForTurnAsync();
        if (error == GenericNetworkErrors.Maintenance)
        {
            await popupFactory.ShowWarningPopupOnTopForKeyAsync("MaintenanceNetworkError", args: args);
            return;
        }

        // An unhandled error is narrowed down by its first argument, so a timed out request shows
        // the timeout text. The arguments go no further: the popup gets only the number of the
        // error.
        var shown = (error, args) switch
        {
            (GenericNetworkErrors.Unhandled_Error, [WebAnswer.NotReachable, ..]) => GenericNetworkErrors.NetworkReachability_NotReachable,
            (GenericNetworkErrors.Unhandled_Error, [WebAnswer.TimedOut, ..]) => GenericNetworkErrors.Network_Timeout,
            _ => error,
        };
        await popupFactory.ShowWarningPopupOnTopForKeyAsync("GenericNetworkError", args: [(int)shown]);
    }

    public async Task ShowNetworkErrorAsync(GameResponse response)
    {
        await WaitForTurnAsync();
        await popupFactory.ShowWarningResponseErrorKeyAsync(response);
    }

    public Task ShowMaintenanceErrorAsync(MaintenanceInfo maintenance) => ShowNetworkErrorAsync(GenericNetworkErrors.Maintenance, [maintenance.EndUtx]);

    /// <summary>Notices open at least two frames apart, in the order of their failures.</summary>
    private async Task WaitForTurnAsync()
    {
        await showingErrorMessageSemaphore.WaitAsync();
        // Not awaited, so the caller shows its popup right away while the turn is given back two
        // frames later. A popup left open does not hold up the next one.
        ReleaseLaterAsync().Forget();

        async Task ReleaseLaterAsync()
        {
            await Wait.Frames(2);
            showingErrorMessageSemaphore.Release();
        }
    }
}
