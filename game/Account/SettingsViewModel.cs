using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Volumes lie in the local save, the wishes about news on the server, the language with the texts.</summary>
public sealed partial class SettingsViewModel : VisualViewModelBase
{
    private const string DeletionWord = "DELETE";
    private const string RestartQuestion = "SettingsLanguageChangeRestart";
    private const double QuietSeconds = 1;

    private readonly PlayerProfile player;
    private readonly PlayerSave playerSave;
    private readonly IPopupFactory popupFactory;
    private readonly INetworkService networkService;
    private readonly IEngineLocalization localization;
    private readonly IAudioManager audioManager;
    private readonly SDKService device;
    private readonly GameSettings gameSettings;
    private readonly Locale currentLocale;
    private readonly LatestTask saving = new();
    private Slider master = null!;
    private Slider bgm = null!;
    private Slider sfx = null!;
    private Slider voice = null!;
    private SwitchToggle earthquake = null!;
    private SwitchToggle ssrGet = null!;
    private SwitchToggle notification = null!;

    [ObservableProperty] private bool earthquakeToggleEnabled;

    /// <summary>As it was when the screen opened.</summary>
    [ObservableProperty] private bool blockSSRGetToggleEnabled;

    public SettingsViewModel(
        PlayerProfile player, PlayerSave save, IPopupFactory popupFactory, INetworkService networkService, IEngineLocalization localization, IAudioManager audioManager,
        SDKService device)
    {
        (this.player, this.playerSave, this.popupFactory, this.networkService) = (player, save, popupFactory, networkService);
        (this.localization, this.audioManager, this.device) = (localization, audioManager, device);
        gameSettings = save.Data?.GameSettings ?? new();
        currentLocale = localization.GetSelectedLocale();
        localization.OnLocaleChanged += AskToRestart;
    }

    /// <summary>The server didn't take a wish.</summary>
    public Action? OnRefused { get; set; }

    /// <summary>Listens only once everything shows its value, so that opening the screen changes nothing.</summary>
    public void Initialize(Slider master, Slider bgm, Slider sfx, Slider voice, SwitchToggle earthquake, SwitchToggle ssrGet, SwitchToggle notification)
    {
        (this.master, this.bgm, this.sfx, this.voice) = (master, bgm, sfx, voice);
        (this.earthquake, this.ssrGet, this.notification) = (earthquake, ssrGet, notification);
        master.Normalized = audioManager.GetVolumeLinear(AudioChannelType.Master);
        bgm.Normalized = audioManager.GetVolumeLinear(AudioChannelType.BGM);
        sfx.Normalized = audioManager.GetVolumeLinear(AudioChannelType.SFX);
        voice.Normalized = audioManager.GetVolumeLinear(AudioChannelType.Voice);
        EarthquakeToggleEnabled = player.User is not { BlockEarthquakes: true };
        BlockSSRGetToggleEnabled = player.User is not { BlockSSRGet: true };
        earthquake.SetToggleStart(EarthquakeToggleEnabled);
        ssrGet.SetToggleStart(BlockSSRGetToggleEnabled);
        notification.SetToggleStart(device.NotificationsOn);

        master.OnValueChanged.AddListener(OnMasterChanged);
        bgm.OnValueChanged.AddListener(OnBGMChanged);
        sfx.OnValueChanged.AddListener(OnSFXChanged);
        voice.OnValueChanged.AddListener(OnVoiceChanged);
        earthquake.onToggle.AddListener(OnEarthquakeChanged);
        ssrGet.onToggle.AddListener(OnBlockSSRGetChanged);
        notification.onToggle.AddListener(OnNotificationChanged);
    }

    public void OnMasterChanged(float position) => SetVolume(AudioChannelType.Master, gameSettings.MasterVolume = ShareOf(master, position));

    public void OnBGMChanged(float position) => SetVolume(AudioChannelType.BGM, gameSettings.BgmVolume = ShareOf(bgm, position));

    public void OnSFXChanged(float position) => SetVolume(AudioChannelType.SFX, gameSettings.SfxVolume = ShareOf(sfx, position));

    public void OnVoiceChanged(float position) => SetVolume(AudioChannelType.Voice, gameSettings.VoicesVolume = ShareOf(voice, position));

    public void OnEarthquakeChanged(bool isOn)
    {
        EarthquakeToggleEnabled = isOn;
        Tell(new() { BlockEarthquake = !isOn });
    }

    public void OnBlockSSRGetChanged(bool isOn) => Tell(new() { BlockSSRGet = !isOn });

    public void OnNotificationChanged(bool isOn) => device.SetNotificationsAsync(isOn).Forget();

    /// <summary>Kinds of reminders are chosen on a page of their own, where this one may have changed.</summary>
    public override void OnReturned()
    {
        base.OnReturned();
        notification.SetToggleStart(device.NotificationsOn);
    }

    /// <summary>Asks twice, the second time for a word that nobody types by mistake.</summary>
    public async Task DeleteAccountAsync()
    {
        if (!await popupFactory.ShowConfirmationPopupOnTopForKeyAsync("DeleteAccount", "Delete"))
            return;
        var question = await popupFactory.ShowPopupOnTopAsync<GenericTextInputView>("DeleteAccountConfirmTitle", "DeleteAccountConfirmPlaceholder", null, null);
        if (question is null || await question.GetTextAsync() is not { IsSuccess: true, Value: var word })
            return;
        if (word != DeletionWord)
        {
            popupFactory.ShowWarningPopupOnTopForKeyAsync("DeleteAccountFailed").Forget();
            return;
        }

        var request = new AccountsRequest { Erase = true, RestoreCode = player.RCode };
        if (await networkService.Do(request).FetchAsync<AccountsResponse>() is not { IsErroredOrMaintenance: false })
            return;
        await popupFactory.ShowWarningPopupOnTopForKeyAsync("DeleteAccountSuccess", waitForClose: true);
        await GameEntryPoint.RestartGameAsync(popupFactory);
    }

    public override void OnExited()
    {
        base.OnExited();
        master.OnValueChanged.RemoveListener(OnMasterChanged);
        bgm.OnValueChanged.RemoveListener(OnBGMChanged);
        sfx.OnValueChanged.RemoveListener(OnSFXChanged);
        voice.OnValueChanged.RemoveListener(OnVoiceChanged);
        earthquake.onToggle.RemoveListener(OnEarthquakeChanged);
        ssrGet.onToggle.RemoveListener(OnBlockSSRGetChanged);
        notification.onToggle.RemoveListener(OnNotificationChanged);
        localization.OnLocaleChanged -= AskToRestart;
        saving.Cancel();
        SaveAsync().Forget();
    }

    private static float ShareOf(Slider slider, float position) => (position - slider.Min) / (slider.Max - slider.Min);

    private void SetVolume(AudioChannelType channel, float share)
    {
        audioManager.SetVolume(channel, share);
        SaveWhenQuietAsync(saving.Begin(default)).Forget();
    }

    /// <summary>The player may close the window without leaving this screen.</summary>
    private async Task SaveWhenQuietAsync(CancellationToken cancel)
    {
        await Wait.UnscaledSeconds(QuietSeconds, cancel);
        await SaveAsync();
    }

    private Task SaveAsync()
    {
        if (playerSave.Data is not { } save)
            return Task.CompletedTask;
        save.GameSettings = gameSettings;
        return playerSave.WriteAsync();
    }

    /// <summary>When the server refuses, the network layer tells why, and the screen closes: it would show what isn't so.</summary>
    private void Tell(UserSettingsRequest wish) => networkService.Do(wish).Fetch<UserSettingsResponse>(response =>
    {
        if (response is { IsErroredOrMaintenance: true })
            OnRefused?.Invoke();
    });

    private string InFormer(string answer) => localization.EngineLocalization.Find("UI", RestartQuestion + answer, currentLocale) ?? "";

    private void AskToRestart() => AskToRestartAsync().Forget();

    private async Task AskToRestartAsync()
    {
        if (localization.GetSelectedLocale() == currentLocale)
            return;
        // Whoever slipped can't read the new one.
        if (await popupFactory.ShowConfirmationPopupOnTopAsync(
            RestartQuestion + "Title", RestartQuestion + "Message", "SettingsLanguageConfirmInBoth", "SettingsLanguageCancelInBoth", args: [InFormer("Confirm"), InFormer("Cancel")]))
        {
            await SaveAsync();
            await GameEntryPoint.RestartGameAsync(popupFactory);
        }
        else
        {
            localization.SetSelectedLocale(currentLocale);
        }
    }
}
