using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class NetworkService
{
    private const double SecondsBetweenLooks = 2;
    private const int SecondsOfLook = 5;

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

    /// <summary>If the world can't be reached, shows one notice and waits until the world answers again or the player closes the notice.</summary>
    /// <returns>False if the world could be reached at once.</returns>
    public async Task<bool> WaitForWorldAsync()
    {
        if (await LookForWorldAsync() is { IsLost: false })
            return false;
        var told = popupFactory.ShowWarningPopupOnTopForKeyAsync("WorldAway", "WorldAwayConfirm");
        do
            await Task.WhenAny(told, Wait.UnscaledSeconds(SecondsBetweenLooks, host.ExitToken));
        while (!told.IsCompleted && !host.ExitToken.IsCancellationRequested && await LookForWorldAsync() is { IsLost: true });
        return true;
    }

    private Task<WebAnswer> LookForWorldAsync(int seconds = SecondsOfLook) =>
        web.SendAsync(new(NetworkPath.Content + JsonInvalidationService.LastWritesFile) { Timeout = seconds });

    public Task ShowMaintenanceErrorAsync(MaintenanceInfo maintenance) => ShowNetworkErrorAsync(GenericNetworkErrors.Maintenance, [maintenance.EndUtx]);

    /// <summary>Notices open at least two frames apart, in the order of their failures.</summary>
    private async Task WaitForTurnAsync()
    {
        await showingErrorMessageSemaphore.WaitAsync();
        ReleaseLaterAsync().Forget();

        async Task ReleaseLaterAsync()
        {
            await Wait.Frames(2);
            showingErrorMessageSemaphore.Release();
        }
    }
}
