using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class NetworkService
{
    private const int CreateRetries = 6;

    /// <summary>Logs the player in, or in again when there is a session already. Whoever asks for that meanwhile gets the same answer.</summary>
    public async Task<LoginResponse?> LoginAsync(LoginRequest? request = null, bool dontRestartOnFail = false, Action<IRequestBuilder>? customize = null)
    {
        if (ReloginTask is { } running)
            return await running;
        if (string.IsNullOrEmpty(Session))
            return await LoginFirstAsync(request, dontRestartOnFail, customize);

        // Under way until the new session is in force, or the player has read why there is none: all others wait for that.
        var pending = new TaskCompletionSource<LoginResponse?>();
        ReloginTask = pending.Task;
        LoginResponse? response = null;
        try
        {
            return response = await LoginAgainAsync(Session, request, dontRestartOnFail, customize);
        }
        finally
        {
            ReloginTask = null;
            pending.SetResult(response);
        }
    }

    public async Task<LoginRequest> CreateLoginRequestAsync() => new()
    {
        Clid = Clid,
        Uid = Uid,
        Adid = await AskAsync(new NetworkGetAdidMessageAsync()),
        Version = host.Part<ApplicationInfo>().Version,
    };

    /// <summary>A wrong code is left to the caller, without notice or restart.</summary>
    public async Task<RestoreResponse?> RestoreAsync(RestoreRequest request, bool dontRestartOnFail = false, Action<IRequestBuilder>? customize = null)
    {
        var builder = Do(request).ResponseHandling(ResponseHandling.None);
        customize?.Invoke(builder);
        var response = await builder.FetchAsync<RestoreResponse>();
        if (response is { IsErroredOrMaintenance: true })
        {
            if (response.ExpectedErrorKey != APIExceptionConstants.RESTORE_CODE_INVALID)
            {
                await popupFactory.ShowWarningResponseErrorKeyAsync(response);
                await RestartAsync(dontRestartOnFail);
            }
            return response;
        }

        if (response?.EraseAt is not null)
        {
            if (!await AskToKeepAccountAsync())
            {
                await RestartAsync(dontRestartOnFail);
                return response;
            }

            var unerased = await UneraseAsync(request.RestoreCode);
            if (unerased is not { IsErroredOrMaintenance: false })
            {
                await popupFactory.ShowWarningPopupOnTopForKeyAsync("AccountDeletionUneraseFailed");
                await RestartAsync(dontRestartOnFail);
                return unerased;
            }

            response = await builder.FetchAsync<RestoreResponse>();
            if (response is not { IsErroredOrMaintenance: false })
            {
                await RestartAsync(dontRestartOnFail);
                return response;
            }
            await popupFactory.ShowWarningPopupOnTopForKeyAsync("AccountDeletionUneraseSuccess");
        }

        if (response is not null)
            (Clid, Uid) = (response.Clid, response.Uid);
        return response;
    }

    public async Task<CreateResponse?> CreateAsync(CreateRequest request)
    {
        var response = await Do(request).ResponseHandling(ResponseHandling.None).RetryWithExponentialBackoff(CreateRetries).FetchAsync<CreateResponse>();
        if (response is null or { IsErrored: true })
            logger.LogError("PlayerDataService", "Create Account failed");
        else if (response.Maintenance is { } maintenance)
            await ShowMaintenanceErrorAsync(maintenance);
        else
            (Clid, Uid) = (response.Clid, response.Uid);
        return response;
    }

    private async Task<LoginResponse?> LoginFirstAsync(LoginRequest? request, bool dontRestartOnFail, Action<IRequestBuilder>? customize)
    {
        var builder = Do(request ?? await CreateLoginRequestAsync());
        customize?.Invoke(builder);
        var response = await builder.FetchAsync<LoginResponse>();
        if (response?.Maintenance is { } maintenance)
        {
            await ShowMaintenanceErrorAsync(maintenance);
            await RestartAsync(dontRestartOnFail);
            return response;
        }
        if (!await HandleLoginResponseEraseOrDelete(response, dontRestartOnFail) && response is { IsErroredOrMaintenance: false })
        {
            logger.Log("Login succeeded.");
            messenger.Send(new LoginRefreshedMessage());
        }
        return response;
    }

    private async Task<LoginResponse?> LoginAgainAsync(string oldSession, LoginRequest? request, bool dontRestartOnFail, Action<IRequestBuilder>? customize)
    {
        request ??= await CreateLoginRequestAsync();
        var builder = new RequestBuilder<LoginRequest>(this, request, ResponseHandling.BlockInput, NetworkServiceSettings.defaultSettings, NetworkPathType.Game);
        customize?.Invoke(builder);
        builder.ResponseHandling(ResponseHandling.BlockInput);
        var response = await builder.InternalRunRequestAsync<LoginResponse>();
        if (await HandleLoginResponseEraseOrDelete(response, dontRestartOnFail))
            return response;

        if (response?.ExpectedErrorKey is APIExceptionConstants.FULL_RELOGIN or APIExceptionConstants.INVALID_CLID)
        {
            if (response.ExpectedErrorKey == APIExceptionConstants.FULL_RELOGIN)
                host.Part<Preferences>().SetInt(AssetCatalogService.UpdateCatalogPreferenceKey, 1);
            await ShowNetworkErrorAsync(response);
            await RestartAsync(dontRestartOnFail);
            return null;
        }

        if (string.IsNullOrEmpty(response?.Session))
        {
            await ShowGenericNetworkErrorAsync(GenericNetworkErrors.Session_Not_Established);
            await RestartAsync(dontRestartOnFail);
            return response;
        }

        if (response.Session != oldSession && await HasContentChangedAsync())
        {
            await RestartAsync(dontRestartOnFail);
            return response;
        }

        DispenseIncidentals(request, response);
        logger.Log("Login renewed.");
        messenger.Send(new LoginRefreshedMessage());
        return response;
    }

    /// <summary>True when the caller must stop: the account is gone, or the game restarts.</summary>
    private async Task<bool> HandleLoginResponseEraseOrDelete(LoginResponse? response, bool dontRestartOnFail)
    {
        if (response is null)
            return false;
        if (response.EraseAt is not { } eraseAt || timeService.NowUTX >= eraseAt)
            return response.Deleted;

        if (await AskToKeepAccountAsync())
        {
            var unerased = await UneraseAsync(await AskAsync(new NetworkGetRestoreCodeMessageAsync()));
            await popupFactory.ShowWarningPopupOnTopForKeyAsync(
                unerased is { IsErroredOrMaintenance: false } ? "AccountDeletionUneraseSuccess" : "AccountDeletionUneraseFailed");
        }
        await RestartAsync(dontRestartOnFail);
        return true;
    }

    private Task<bool> AskToKeepAccountAsync() => popupFactory.ShowConfirmationPopupOnTopForKeyAsync(
        "AccountDeletionInProgress", "AccountDeletionInProgressConfirm", "AccountDeletionInProgressCancel");

    private Task<RestoreResponse?> UneraseAsync(string? restoreCode) =>
        Do(new RestoreRequest { Unerase = true, RestoreCode = restoreCode }).ResponseHandling(ResponseHandling.None).FetchAsync<RestoreResponse>();

    /// <summary>Tells the player if so. Where the game's own files have changed, the next start reads them anew.</summary>
    private async Task<bool> HasContentChangedAsync()
    {
        var updates = Wait.ForWork(host.Part<AssetLibrary>().FindUpdates);
        var isCurrent = await LastWritesTimestampsAllMatchAsync();
        var catalogs = await updates;
        if (isCurrent && catalogs.Count == 0)
            return false;

        await popupFactory.ShowWarningPopupOnTopForKeyAsync("DataChangedWarning");
        if (catalogs.Count > 0)
        {
            host.Part<Preferences>().SetInt(AssetCatalogService.UpdateCatalogPreferenceKey, 1);
            logger.Log(nameof(NetworkService), $"Catalogs needing update: {string.Join(", ", catalogs)}");
        }
        return true;
    }

    /// <summary>Whether the content that this game has read is still that of the server. Where the server can't tell, nothing counts as changed.</summary>
    private async Task<bool> LastWritesTimestampsAllMatchAsync()
    {
        if (await DoContentJsonFetchAsync(JsonInvalidationService.LastWritesFile) is not { } text)
            return true;
        var remote = CommonUtils.Deserialize<Dictionary<string, long>>(text)!;
        var local = await LastWrites.ReadAsync(fileService, logger);
        return local.All(x => remote.TryGetValue(x.Key, out var time) && time == x.Value);
    }

    private Task RestartAsync(bool dontRestartOnFail) => dontRestartOnFail ? Task.CompletedTask : GameEntryPoint.RestartGameAsync(popupFactory);

    /// <summary>Nothing when nobody knows.</summary>
    private async Task<string?> AskAsync<T>(T question) where T : CommunityToolkit.Mvvm.Messaging.Messages.AsyncRequestMessage<string>
    {
        _ = messenger.Send(question);
        return question.HasReceivedResponse ? await question.Response : null;
    }
}
