/*
 * Sends fade messages made from the authored durations, colour and easing through the injected
 * messenger. The wired methods take no arguments, so whatever calls them needs no settings of its
 * own.
 */
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Lets buttons and animations cover the screen, and uncover it.</summary>
public sealed class SendFullScreenFadeMessage : Component
{
    [Authored] private float fadeInDuration;
    [Authored] private float fadeOutDuration;
    [Authored] private float waitDuration;
    [Authored] private Color color = Color.Black;
    [Authored] private string easing = "OutCubic";
    [Inject] private IMessenger messenger = null!;

    /// <summary>
    /// Parsed anew for each message, so a changed name counts from the next one on.
    /// </summary>
    private Maths.Easing.EasingFunction? Easing => Maths.Easing.ParseEasingFunction(easing);

    [Wired]
    public void SendFadeIn() => messenger.Send(CreateFadeMessage(true, fadeInDuration));

    [Wired]
    public void SendFadeOut() => messenger.Send(CreateFadeMessage(false, fadeOutDuration));

    /// <summary>
    /// The messenger finds recipients by the type argument, so the base type is named here: sent as
    /// FullScreenFadeInOutMessage, it would miss those registered for FullScreenEffectMessage.
    /// </summary>
    [Wired]
    public void SendFadeInOut() => messenger.Send<FullScreenEffectMessage>(new FullScreenFadeInOutMessage
    {
        FadeInDuration = fadeInDuration, FadeOutDuration = fadeOutDuration, WaitDuration = waitDuration, Color = color, Easing = Easing,
    });

    public FullScreenEffectMessage CreateFadeMessage(bool show, float duration) =>
        new FullScreenFadeMessage(show) { Duration = duration, Color = color, Easing = Easing };
}
