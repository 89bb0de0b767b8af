/*
 * Brings the game from its start to a logged-in player. InitializeOnEntryAsync loads the save,
 * else restores an account by its kept code, else creates one, and then logs in. A good login goes
 * on to AfterLoginSuccess, which fetches the player's data; other outcomes end in a restart of the
 * game. Both login retry paths replace an unknown credential through RenewCredentialAsync, which
 * changes the save and the waiting request together. The properties hold what the latest login
 * answer said, and HandleLoginRefresh overwrites them at each refresh.
 */
using System.Runtime.InteropServices;
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>From the first start of the game to a player who is logged in.</summary>
public sealed partial class PlayerDataService
{
    private const int LoginRetries = 6;

    public PackagePayout? LoginPayout { get; private set; }
    public bool LoginBeginner { get; private set; }
    public List<LoginPackage>? NextSevenPackages { get; private set; }
    public int LoginClaimIndex { get; private set; }
    public Dictionary<string, NewsClient>? News { get; private set; }
    public long LastReadMin { get; private set; }
    public GameReviewPromptStatus? GameReviewPromptStatus { get; set; }

    public async Task InitializeOnEntryAsync(CancellationToken cancel)
    {
        dataStore.AddHandler(DataStore_TryGetValue);
        // Without it the start has failed already; a login would only keep the player waiting.
        if (!jsonInvalidationService.Initialized)
            return;
        LocalSaveData = await LoadLocalSaveData();
        if (LocalSaveData is null)
        {
            if (!await RestoreFromFailSafeAsync())
                return;
            // True from the restore doesn't mean that there is an account: it also covers a
            // missing code and a refused one. Only then is a new account made.
            if (LocalSaveData is null)
            {
                logger.Log("No local save data, creating account");
                await CreateAccountAsync();
            }
        }
        if (!LocalSaveDataUtility.IdsExist(LocalSaveData))
            logger.LogError(Tag, "No Save Data Created!");

        // A missing credential is no obstacle: the login is refused, and the restore code brings a new one.
        var save = LocalSaveData ?? throw new InvalidOperationException("There is no account to log in with.");
        // Has to run before the volumes are applied, which need GameSettings.
        save.AddMissingParts();
        ApplyVolumes(save.GameSettings!);
        // Registered before the login, because a successful one fetches the sync data.
        incidentalService.RegisterListener(ReceiveSyncData);
        await LoginAsync();
    }

    public Task OnGameStartAsync()
    {
        timestamps.AddLoginMidnightRefreshAsync(Shard).Forget();
        // Later logins pass through the same handler as the first, so the properties follow them.
        timestamps.AddListener<LoginRequest, LoginResponse>(new(), HandleLoginRefresh);
        return Task.CompletedTask;
    }

    public async Task AfterLoginSuccess(LoginResponse response)
    {
        HandleLoginRefresh(response);
        // The requests are started without waiting, so that they run side by side; their answers
        // are awaited further down. The campus request is not awaited at all.
        var sync = networkService.Do<SyncRequest>().FetchAsync<SyncResponse>();
        var collection = networkService.Do(new CollectionItemsRequest { FetchAllOwn = true }).FetchAsync<CollectionItemsResponse>();
        networkService.Do<CampusRequest>().FetchAsync<CampusResponse>().Forget();
        var messages = networkService.Do<MessageFeedRequest>().FetchAsync<MessageFeedResponse>();
        var cloud = cloudSaveService.SetCloudSaveAsync(RCode);

        await timestamps.InitializeAfterLoginAndSync();
        // A failed sync or collection restarts the game and ends the method. The answer to the
        // messages is only waited for, not checked.
        if (!await IsGoodAsync(await sync))
            return;
        logger.Log(Tag, "Sync");
        if (!await IsGoodAsync(await collection))
            return;
        await messages;
        await cloud;

        // The request itself has told the player what went wrong.
        async Task<bool> IsGoodAsync(GameResponse? answer)
        {
            if (answer is { IsErroredOrMaintenance: false })
                return true;
            await GameEntryPoint.RestartGameAsync(popupFactory);
            return false;
        }
    }

    /// <summary>Awaited between the tries of a login. A credential that the server no longer knows is replaced by means of the restore code.</summary>
    public async Task OnBeforeRetryingLoginAsync(GameRequest request, object? failed, int retry)
    {
        // No answer, or one of another kind, tells nothing about the credential, so the try is
        // simply repeated.
        if (failed is not LoginResponse response)
            return;
        logger.Log(Tag, $"Login failed, retrying {retry}");
        if (response.ExpectedErrorKey == APIExceptionConstants.INVALID_CLID)
        {
            await RenewCredentialAsync((LoginRequest)request);
        }
        else if (response.ExpectedErrorKey is { } key)
        {
            await popupFactory.ShowWarningResponseErrorKeyAsync(response);
            logger.Log(Tag, $"Login failed with error: {key}");
        }
    }

    /// <summary>Tries on behind the screens, ever more slowly; after the last try the game restarts.</summary>
    public async Task<LoginResponse?> OnLoginFailure_RetryInBackground(LoginResponse? response)
    {
        logger.Log(Tag, "Doing login");
        var request = await CreateLoginRequestAsync();
        // A missing response counts as a failure, too. When the one passed in is already good, the
        // loop is skipped and it is returned as it is.
        for (var retry = 0; retry < LoginRetries && response is not { IsErroredOrMaintenance: false }; retry++)
        {
            logger.Log(Tag, "Login failed, retrying");
            if (response?.ExpectedErrorKey == APIExceptionConstants.INVALID_CLID)
                await RenewCredentialAsync(request);
            // The waits double: 1, 2, 4, 8, 16 and 32 seconds for retry 0 to 5, or 63 seconds in
            // all. A renewed credential is already in the request by then.
            await Wait.Seconds(1 << retry);
            response = await networkService.Do(request).ResponseHandling(ResponseHandling.None).FetchAsync<LoginResponse>();
        }
        if (response is { IsErroredOrMaintenance: false })
            return response;
        if (response is not null)
            await popupFactory.ShowWarningResponseErrorKeyAsync(response);
        await GameEntryPoint.RestartGameAsync(popupFactory);
        logger.Log(Tag, "Errored AFTER TOO MANY RETRIES");
        return response;
    }

    /// <summary>The language that the server speaks with this player.</summary>
    public string GetLang()
    {
        var selected = localization.GetSelectedLocaleCode();
        // Without a list of allowed languages the comparison with true fails, and the answer is
        // "en".
        return jsonInvalidationService.ClientConfig.AllowedLanguages?.Contains(selected) == true ? selected : "en";
    }

    /// <summary>A desktop has no advertising id.</summary>
    public static Task<string> GetAdidAsync() => Task.FromResult("unknown");

    /// <summary>
    /// Hands the payout out once. Further calls return null until another login answer brings a new
    /// one.
    /// </summary>
    public PackagePayout? ClaimLoginPayout()
    {
        var payout = LoginPayout;
        LoginPayout = null;
        return payout;
    }

    /// <returns>False when the start ends here: the game restarts.</returns>
    private async Task<bool> RestoreFromFailSafeAsync()
    {
        if (await LoadRestoreFailSafe() is not { } code)
            return true;
        var response = await networkService.RestoreAsync(new() { RestoreCode = code });
        // A refused code changes nothing on this device until there is an account to put in its place.
        if (response?.ExpectedErrorKey == APIExceptionConstants.RESTORE_CODE_INVALID)
            return true;
        // No answer, an error or an account with an erase date ends the start. Nothing has been
        // written by then, so the code is still there for the next start.
        if (response is not { IsErroredOrMaintenance: false, EraseAt: null })
            return false;

        var save = LocalSaveData.ForAccount(response.Uid, response.Clid, code);
        // Before the save is handed over, because SaveNewAccountAsync writes it to disk at once.
        save.SetClientVariables(response.ClientVariables);
        await SaveNewAccountAsync(save);
        return true;
    }

    private async Task CreateAccountAsync()
    {
        var response = await networkService.CreateAsync(new()
        {
            Region = ServerRegion.OfThisDevice(),
            Adid = await GetAdidAsync(),
            Lang = GetLang(),
            Platform = "android",
            Device = RuntimeInformation.OSDescription,
        });
        // Leaves LocalSaveData as it was. In the first start that is null, and
        // InitializeOnEntryAsync then throws.
        if (response is not { IsErroredOrMaintenance: false })
            return;
        await SaveNewAccountAsync(LocalSaveData.ForAccount(response.Uid, response.Clid, response.RCode));
        logger.Log(Tag, "Account created");
    }

    private async Task LoginAsync()
    {
        logger.Log(Tag, "Doing login");
        // Neither the request nor its retries restart the game on failure, since a deleted account
        // must first be replaced below.
        var response = await networkService.LoginAsync(await CreateLoginRequestAsync(), dontRestartOnFail: true, x => x
            .ResponseHandling(ResponseHandling.None).RetryWithExponentialBackoff(LoginRetries).OnBeforeRetryingAsync(OnBeforeRetryingLoginAsync));
        // An erase date still ahead blocks the login: at 100 with EraseAt 200, the comparison is
        // true and the game restarts. It is negated rather than turned around because a comparison
        // with null is false, so that no erase date lets the player in.
        if (response is { IsErroredOrMaintenance: false, Deleted: false } && !(timeService.NowUTX < response.EraseAt))
        {
            await AfterLoginSuccess(response);
            return;
        }
        if (response is { IsErroredOrMaintenance: false, Deleted: true })
        {
            logger.Log("Account was deleted, creating new one and restarting");
            // The new account is saved before the restart, which then finds it on disk.
            await CreateAccountAsync();
        }
        await GameEntryPoint.RestartGameAsync(popupFactory);
    }

    private async Task<LoginRequest> CreateLoginRequestAsync()
    {
        var application = host.Part<ApplicationInfo>();
        return new() { Clid = Clid, Uid = Uid, Adid = await GetAdidAsync(), Lang = GetLang(), Version = application.Version, Bundle = application.Identifier };
    }

    private async Task RenewCredentialAsync(LoginRequest request)
    {
        var code = RCode;
        var response = await networkService.Do(new RestoreRequest { RestoreCode = code }).ResponseHandling(ResponseHandling.None).FetchAsync<RestoreResponse>();
        // The request keeps its old credential, so the next try may be refused in the same way and
        // lead here again.
        if (response is not { IsErroredOrMaintenance: false })
        {
            if (response is not null)
                await popupFactory.ShowWarningResponseErrorKeyAsync(response);
            logger.Log(Tag, "Errored because invalid clid");
            return;
        }
        // The code is handed on because the save is built anew and would lose it otherwise. The
        // request is changed afterwards, in place, so that the next try carries the new
        // credential.
        await OverwriteSaveDataFromRestoreAsync(response, code);
        (request.Clid, request.Uid) = (response.Clid, response.Uid);
    }

    private void HandleLoginRefresh(LoginResponse response)
    {
        // Replaces a payout that was not claimed yet, also by null.
        LoginPayout = response.LoginPayout;
        LoginBeginner = response.LoginBeginner;
        NextSevenPackages = response.LoginNextSevenPackages;
        LoginClaimIndex = response.LoginClaimIndex;
        News = response.News;
        LastReadMin = response.ChatMinLastRead;
        GameReviewPromptStatus = response.ReviewPromptStatus;
    }

    private void ApplyVolumes(GameSettings settings)
    {
        audioManager.SetVolume(AudioChannelType.Master, settings.MasterVolume);
        audioManager.SetVolume(AudioChannelType.BGM, settings.BgmVolume);
        audioManager.SetVolume(AudioChannelType.SFX, settings.SfxVolume);
        audioManager.SetVolume(AudioChannelType.Voice, settings.VoicesVolume);
        // Sent last, so that a receiver finds all four volumes already set.
        messenger.Send(new GameInitialSoundSettingsSet());
    }
}
