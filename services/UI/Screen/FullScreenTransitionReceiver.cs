using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

public sealed class FullScreenTransitionMessage
{
    /// <summary>Duration in seconds, including the fade in.</summary>
    public float Duration { get; set; }
}

/// <summary>Covers the screen for a moment.</summary>
public sealed class FullScreenTransitionReceiver : Component, IRecipient<FullScreenTransitionMessage>
{
    private const float FadeSeconds = 0.5f;

    [Authored] private CanvasGroup fullScreenTransistion = null!;
    private IMessenger messenger = null!;

    public bool Showing { get; private set; }

    [Inject]
    public void Construct(IMessenger hub) => messenger = hub;

    public void Receive(FullScreenTransitionMessage message) => DoTransition(message).Forget();

    protected override void OnCreated()
    {
        (fullScreenTransistion.Alpha, fullScreenTransistion.BlocksRaycasts) = (0, false);
        messenger.RegisterAll(this);
    }

    protected override void OnDestroyed() => messenger.UnregisterAll(this);

    private async Task DoTransition(FullScreenTransitionMessage message)
    {
        Cover(true);
        await Wait.Seconds(message.Duration, DestroyToken);
        Cover(false);
    }

    private void Cover(bool show)
    {
        Tween.CancelAll(fullScreenTransistion.SceneObject);
        Tween.Alpha(fullScreenTransistion, show ? 1 : 0, FadeSeconds).Ease(Maths.Easing.OutCubic);
        fullScreenTransistion.BlocksRaycasts = Showing = show;
    }
}
