using System.Text;
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// What the device does for the game: it shows the terms once, keeps the player's leave to knock, and plans reminders. All of it stays on the device;
/// the server hears a number that stands for it.
/// </summary>
[GameEntryPointInitializeAfter(typeof(PlayerDataService))]
[GameEntryPointInitializeAfter(typeof(ITextService))]
[GameService]
public sealed partial class SDKService : IStartPlatform, IGameEntryPointInitializerAsync
{
    public const string REVIEW_PROMPT_INITIAL = "ReviewPromptInitial";

    private const string PermissionPreference = "NotificationPermission";
    private const string TokenPreference = "PushToken";
    private const string DefaultTermsKey = "tos";
    private const string EventLog = "events.log";
    private const int LongestEventLog = 64 * 1024;

    private static bool attributionStarted;

    private readonly ILogger logger;
    private readonly NetworkService networkService;
    private readonly ILocalization localization;
    private readonly ShardService shardService;
    private readonly JsonInvalidationService jsonInvalidationService;
    private readonly PlayerProfile player;
    private readonly IPopupFactory popupFactory;
    private readonly ReminderSchedule schedule;
    private readonly Host host = Host.Current;
    private readonly List<string> pendingAttributionEvents = [];
    private string? pushToken;

    public SDKService(
        ILogger logger, NetworkService networkService, ILocalization localization, ShardService shardService, JsonInvalidationService jsonInvalidationService,
        PlayerProfile player, IPopupFactory popupFactory, IncidentalService incidentalService, ReminderSchedule schedule)
    {
        (this.logger, this.networkService, this.localization, this.shardService) = (logger, networkService, localization, shardService);
        (this.jsonInvalidationService, this.player, this.popupFactory, this.schedule) = (jsonInvalidationService, player, popupFactory, schedule);
        incidentalService.RegisterListener(ReceiveConsecutiveLoginData);
        incidentalService.RegisterListener(RemindOfCampus);
    }

    private enum Permission
    {
        NeverAsked,
        Allowed,
        Denied,
    }

    public bool NotificationsOn => CurrentPermission == Permission.Allowed;
    public bool CanShowNotificationPrompt => CurrentPermission == Permission.NeverAsked;

    private Preferences Preferences => host.Part<Preferences>();
    private Permission CurrentPermission => (Permission)Preferences.GetInt(PermissionPreference);

    public async Task InitializeOnEntryAsync(CancellationToken cancel)
    {
        await ShowTermsAsync();
        StartAttribution();
        await ReadLocalNotificationsAsync();
        if (NotificationsOn)
            await InitPushMessaging();
    }

    Task? IGameEntryPointInitializerAsync.InitializeOnEntryAsync(CancellationToken cancel) => InitializeOnEntryAsync(cancel);

    /// <summary>Nothing here needs to be readied before the player is known.</summary>
    public Task InitPushServiceAsync() => Task.CompletedTask;

    /// <summary>The player has just agreed, or did so long ago.</summary>
    public Task InitPushMessaging()
    {
        if (CanShowNotificationPrompt)
            Preferences.SetInt(PermissionPreference, (int)Permission.Allowed);
        return NotificationsOn ? SetTokenAsync(ReadToken()) : Task.CompletedTask;
    }

    /// <summary>A desktop leaves this to the game. Whoever says no hears nothing more.</summary>
    public Task SetNotificationsAsync(bool areOn)
    {
        Preferences.SetInt(PermissionPreference, (int)(areOn ? Permission.Allowed : Permission.Denied));
        if (areOn)
            return InitPushMessaging();
        schedule.CancelAll(static _ => true);
        pushToken = null;
        return Task.CompletedTask;
    }

    /// <summary>No store asks for a review here. The game's own questions take its place.</summary>
    public async Task ShowReviewPromptAsync()
    {
        if (await popupFactory.ShowPopupOnTopAsync<FeedbackPromptView>() is { } questions)
            await questions.WaitForExitAsync();
    }

    public void LogTutorialComplete() => LogAttributionEvent("af_tutorial_completion");

    /// <summary>Into a file beside the save. Nobody else reads it.</summary>
    public void LogAttributionEvent(string name)
    {
        if (!attributionStarted)
        {
            pendingAttributionEvents.Add(name);
            return;
        }
        var file = new FileInfo(host.Part<DataFolder>().PathOf(EventLog));
        try
        {
            if (file is { Exists: true, Length: > LongestEventLog })
                file.Delete();
            File.AppendAllText(file.FullName, $"{CommonUtils.UnixTimeSeconds()} {name}\n", Encoding.UTF8);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            logger.LogWarning(nameof(SDKService), $"{file} can't be written: {e.Message}");
        }
    }

    private async Task ShowTermsAsync()
    {
        var key = jsonInvalidationService.ClientConfig?.TermsOfServiceKey ?? DefaultTermsKey;
        // Whom the world doesn't know yet has nothing to agree to; the start says what went wrong.
        if (player.User is null || Preferences.HasKey(key) || host.Part<StartDetour>() is not { WithoutTutorial: false, IsUnattended: false, Open: null })
            return;
        // A restart takes the popup away without an answer.
        if (await popupFactory.ShowPinnedPopupAsync<TermsOfServiceView>() is { } terms && await terms.WaitForAnswerAsync())
            Preferences.SetInt(key, 1);
    }

    private void StartAttribution()
    {
        if (attributionStarted)
            return;
        attributionStarted = true;
        LogAttributionEvent("af_login");
        pendingAttributionEvents.ForEach(LogAttributionEvent);
        pendingAttributionEvents.Clear();
    }

    private void ReceiveConsecutiveLoginData(GameResponse response)
    {
        if (response is LoginResponse { ConsecutiveLogins: (3 or 7) and var logins })
            LogAttributionEvent($"consec_login_{logins}");
        else if (response is LoginBonusClaimResponse { ConsecutiveLoginBonuses: (3 or 7) and var presents })
            LogAttributionEvent($"consec_bonus_{presents}");
    }

    /// <summary>Made once for this device.</summary>
    private string ReadToken()
    {
        if (!Preferences.HasKey(TokenPreference))
            Preferences.SetString(TokenPreference, Guid.NewGuid().ToString("N"));
        return Preferences.GetString(TokenPreference);
    }

    private async Task SetTokenAsync(string token)
    {
        if (token == pushToken)
            return;
        SendDefaultLocalNotifications();
        var before = pushToken;
        pushToken = token;
        var request = new UserSettingsRequest { PushToken = token, PushLang = localization.GetSelectedLocaleCode() };
        if (await networkService.Do(request).ResponseHandling(ResponseHandling.None).FetchAsync<UserSettingsResponse>() is { IsErroredOrMaintenance: false })
            return;
        logger.LogError(nameof(SDKService), "Failed to set push token");
        pushToken = before;
    }
}
