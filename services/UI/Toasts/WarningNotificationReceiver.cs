using System.Collections;
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows a line for a moment, without a popup. The latest line replaces the one that stands.</summary>
public sealed class WarningNotificationReceiver : ObservableComponent, IRecipient<WarningNotificationMessage>
{
    private const float Close = 0.001f;

    [Authored] private float timeToLive = 1.5f;

    /// <summary>Alpha in a second.</summary>
    [Authored] private float FadeSpeed = 4;
    [Authored] private CanvasGroup warningNotification = null!;
    [Authored] private LocalizeTextEvent? text;
    private IMessenger messenger = null!;
    private string? localizationKey;
    private float elapsedTTL;
    private bool isShowing;
    private Routine? show;
    private Routine? fade;

    public string? LocalizationKey { get => localizationKey; private set => SetProperty(ref localizationKey, value); }

    public bool IsShowing
    {
        get => isShowing;
        private set
        {
            if (isShowing == value)
                return;
            isShowing = value;
            KickStartCanvasFade();
        }
    }

    [Inject]
    public void Construct(IMessenger hub)
    {
        messenger = hub;
        messenger.RegisterAll(this);
    }

    public void Receive(WarningNotificationMessage message) => Show(message);

    public void Show(WarningNotificationMessage message)
    {
        if (!IsActiveAndEnabled)
            return;
        LocalizationKey = message.LocalizationKey;
        text?.SetTableAndEntryFromPath(message.LocalizationKey ?? "");
        ShowOrResetTTL();
    }

    public void ShowOrResetTTL()
    {
        elapsedTTL = 0;
        if (show is not { IsRunning: true })
            show = StartRoutine(Stay());
    }

    public void KickStartCanvasFade()
    {
        if (fade is not { IsRunning: true })
            fade = StartRoutine(Fade());
    }

    protected override void OnAwake() => warningNotification.Alpha = 0;

    /// <summary>Drops the shown line, so that it doesn't come back later.</summary>
    protected override void OnDisabled()
    {
        StopAllRoutines();
        (isShowing, warningNotification.Alpha) = (false, 0);
    }

    protected override void OnBindingDestroyed() => messenger?.UnregisterAll(this);

    private IEnumerator Stay()
    {
        IsShowing = true;
        while (elapsedTTL < timeToLive)
        {
            elapsedTTL += Host.Time.Delta;
            yield return null;
        }
        IsShowing = false;
    }

    /// <summary>Turns round at once when the line is wanted again.</summary>
    private IEnumerator Fade()
    {
        while (true)
        {
            warningNotification.Alpha += (isShowing ? FadeSpeed : -FadeSpeed) * Host.Time.Delta;
            var end = isShowing ? 1 : 0;
            if (MathF.Abs(end - warningNotification.Alpha) < Close)
            {
                // A rest too faint to see would be drawn in every frame.
                warningNotification.Alpha = end;
                yield break;
            }
            yield return null;
        }
    }
}
