/*
 * Fades a coloured cover over the screen and runs named transitions beside it. Both Receive
 * methods lead to FadeAsync, which the public methods reach directly as well. The field running
 * holds the cancellation source of the current fade; a new fade cancels it and puts its own there.
 * Transitions take another path: StartTransition begins them and OnUpdate moves them on each
 * frame, without touching running.
 */
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Covers the screen with a colour when a message asks for it. While it is covered, nothing takes touches.</summary>
[Requires(typeof(CanvasGroup))]
public sealed class FullScreenEffectsReceiver : Component, IRecipient<FullScreenEffectMessage>, IRecipient<FullScreenFadeMessageAsync>
{
    [Authored] private Graphic cover = null!;
    private IMessenger? messenger;
    private CancellationTokenSource? running;
    private FullScreenTransitions transitions = null!;

    /// <summary>Templates that <see cref="StartTransition"/> knows, by name.</summary>
    public Dictionary<string, SceneObject> LoadedTransitions { get; } = [];

    [Inject]
    public void Constructor(IMessenger messenger, InjectableInstantiator instantiator)
    {
        this.messenger = messenger;
        // The template is looked up on the first start of a name, and what is made from it is
        // kept, so replacing the dictionary's entry afterwards has no effect. The null for an
        // unknown name becomes the exception of StartTransition.
        transitions = new(x => LoadedTransitions.TryGetValue(x, out var template) ? instantiator.Builder(template).SetParent(Transform).Instantiate() : null);
        messenger.RegisterAll(this);
    }

    public void Receive(FullScreenEffectMessage message)
    {
        // Nobody waits for these fades. A message that is of neither kind is ignored.
        if (message is FullScreenFadeMessage fade)
            FadeAsync(fade).Forget();
        else if (message is FullScreenFadeInOutMessage both)
            FadeInOutAsync(both).Forget();
    }

    /// <summary>Answers with itself when the fade is over.</summary>
    public void Receive(FullScreenFadeMessageAsync message)
    {
        // Such a message takes one reply and throws on a second, so another receiver may have been
        // quicker.
        if (!message.HasReceivedResponse)
            message.Reply(AnswerAsync(message.Fade));
    }

    /// <summary>A new fade ends the one before it, and begins where that one was.</summary>
    public async Task FadeAsync(bool show, float duration, Color? color, float delay, Maths.Easing.EasingFunction? easing, CancellationToken destroyedToken)
    {
        // Has to be read before running is replaced. If a fade to black is cut off at an alpha of
        // 0.4 by one that uncovers, the new one leads from 0.4 to 0; with no fade under way it
        // would lead from 1 to 0.
        var from = running is not null ? cover.Color.A : show ? 0 : 1;
        running?.Cancel();
        var own = running = CancellationTokenSource.CreateLinkedTokenSource(destroyedToken, DestroyToken);
        EnableRaycastBlocking(true);
        cover.Enabled = true;
        var to = (color ?? cover.Color).WithAlpha(show ? 1 : 0);
        await Animations.AnimateAsync((Color x) => cover.Color = x, to.WithAlpha(from), to, duration, delay, easing, own.Token);
        // A fade that was replaced finds its successor's source in running, and must leave the
        // cover and the touches to it.
        if (running != own || IsDestroyed)
            return;
        running = null;
        if (destroyedToken.IsCancellationRequested)
            cover.Enabled = false;
        // After covering, touches stay blocked until a later fade uncovers the screen.
        if (!show)
            EnableRaycastBlocking(false);
    }

    public async Task FadeInOutAsync(FullScreenFadeInOutMessage message)
    {
        await FadeAsync(message.Show, message.FadeInDuration, message.Color, message.Delay, message.Easing, message.CancellationToken);
        await Wait.Seconds(message.WaitDuration);
        // The component may have been destroyed during the wait. With a delay of 0.5, fades of 1
        // and a wait of 2 seconds, the whole takes 0.5 + 1 + 2 + 0.5 + 1 = 5 seconds.
        if (!IsDestroyed)
            await FadeAsync(!message.Show, message.FadeOutDuration, message.Color, message.Delay, message.Easing, message.CancellationToken);
    }

    /// <summary>Over the cover, and independent of it.</summary>
    /// <exception cref="InvalidOperationException">No template of this name is loaded.</exception>
    public IDialogueFullScreenTransition StartTransition(
        string transitionName, float to, float duration, IReadOnlyDictionary<string, object>? options = null,
        RoutineCancellationToken interruptToken = default) =>
        transitions.Start(transitionName, to, duration, options, interruptToken);

    public void EnableRaycastBlocking(bool value)
    {
        cover.RaycastTarget = value;
        var group = GetComponent<CanvasGroup>()!;
        (group.Interactable, group.BlocksRaycasts) = (value, value);
    }

    protected override void OnCreated()
    {
        cover.Enabled = false;
        EnableRaycastBlocking(false);
    }

    /// <summary>
    /// Until the injection has run there are no transitions to update.
    /// </summary>
    protected override void OnUpdate() => transitions?.Update(Host.Time.Delta);

    protected override void OnDestroyed() => messenger?.UnregisterAll(this);

    private Task FadeAsync(FullScreenFadeMessage fade) => FadeAsync(fade.Show, fade.Duration, fade.Color, fade.Delay, fade.Easing, fade.DestroyedToken);

    private async Task<object> AnswerAsync(FullScreenFadeMessage fade)
    {
        await FadeAsync(fade);
        return this;
    }
}
