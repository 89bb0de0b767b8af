using System.Collections;
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Tells how strong a character is after a change, and what has been gained since the first of several quick ones.</summary>
public sealed class PowerUpMessageNotificationReciever : ObservableComponent, IRecipient<CharacterDeltaPowerChangedMessage>,
    IRecipient<TrainingChibiChangedMessage>
{
    [Authored] private float timeToLive = 3.5f;
    [Authored] private float updateTrainingStatusTime = 1.1f;

    /// <summary>Alpha in a second.</summary>
    [Authored] private float FadeSpeed = 4;
    [Authored] private CanvasGroup popupLarge = null!;
    [Authored] private Canvas canvas = null!;
    private readonly LatestTask trainingStatus = new();
    private IMessenger messenger = null!;
    private IPopupFactory popups = null!;
    private ChibiService chibiService = null!;
    private TrainingService trainingService = null!;
    private float elapsedTTL;
    private bool isShowing;
    private bool hideChibi = true;
    private bool isTraining;
    private long delta;
    private long characterPower;
    private string? chibiName;
    private Routine? show;
    private Routine? fade;

    /// <summary>A screen above shows the small figure itself.</summary>
    public bool HideChibi { get => hideChibi; private set => SetProperty(ref hideChibi, value); }
    public string? ChibiName { get => chibiName; private set => SetProperty(ref chibiName, value); }
    public bool IsTraining { get => isTraining; private set => SetProperty(ref isTraining, value); }
    public long CharacterPower { get => characterPower; private set => SetProperty(ref characterPower, value); }
    public bool ShowDelta => Delta > 0;

    public long Delta
    {
        get => delta;
        private set
        {
            if (SetProperty(ref delta, value))
                OnPropertyChanged(nameof(ShowDelta));
        }
    }

    [Inject]
    public void Construct(IMessenger hub, IPopupFactory factory, ChibiService chibis, TrainingService training)
    {
        (messenger, popups, chibiService, trainingService) = (hub, factory, chibis, training);
        messenger.RegisterAll(this);
    }

    public void Receive(CharacterDeltaPowerChangedMessage message)
    {
        if (!IsActiveAndEnabled)
            return;
        (CharacterPower, Delta) = (message.Value, message.Delta);
        UpdateChibiFromService();
        elapsedTTL = 0;

        // Above the panel in which the character was trained, but below a tutorial's guide.
        if (popups.GetCurrentPopup()?.AttachedCanvas is { } panel)
            canvas.SortingOrder = panel.SortingOrder + 1;
        if (show is not { IsRunning: true })
            show = StartRoutine(Stay());
    }

    public void Receive(TrainingChibiChangedMessage message)
    {
        if (IsActiveAndEnabled && (!isShowing || message.Chibi == ChibiName))
            UpdateChibiFromService();
    }

    protected override void OnAwake() => popupLarge.Alpha = 0;

    protected override void OnDisabled()
    {
        StopAllRoutines();
        trainingStatus.Cancel();
        (isShowing, popupLarge.Alpha) = (false, 0);
    }

    protected override void OnBindingDestroyed() => messenger?.UnregisterAll(this);

    private void UpdateChibiFromService()
    {
        HideChibi = chibiService.IsTrainingChibiAssigned.IsAssigned;
        if (!HideChibi)
            ChibiName = trainingService.TrainingMi?.ModelType;
        ShowTrainingAsync(trainingStatus.Begin(DestroyToken)).Forget();
    }

    private async Task ShowTrainingAsync(CancellationToken cancel)
    {
        IsTraining = true;
        await Wait.Seconds(updateTrainingStatusTime, cancel);
        IsTraining = false;
    }

    private IEnumerator Stay()
    {
        SetShowing(true);
        while (elapsedTTL < timeToLive)
        {
            elapsedTTL += Host.Time.Delta;
            yield return null;
        }
        SetShowing(false);
        trainingService.ResetPowerDeltaWhenNotificationIsHidden();
    }

    private void SetShowing(bool value)
    {
        isShowing = value;
        if (fade is not { IsRunning: true })
            fade = StartRoutine(Fade());
    }

    /// <summary>Turns round at once when the notice is wanted again.</summary>
    private IEnumerator Fade()
    {
        while (popupLarge.Alpha != (isShowing ? 1 : 0))
        {
            popupLarge.Alpha = Math.Clamp(popupLarge.Alpha + (isShowing ? FadeSpeed : -FadeSpeed) * Host.Time.Delta, 0, 1);
            yield return null;
        }
        if (!isShowing)
            Delta = 0;
    }
}
