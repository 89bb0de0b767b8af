using System.Collections;
using System.Diagnostics.CodeAnalysis;
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Sits on the root of the HUD and shows a toast for each message of one kind, when its turn comes.</summary>
public abstract class ToastReceiver<T> : Component, IRecipient<T> where T : class, INotificationOverlayMessage
{
    [Inject] private IMessenger messenger = null!;
    private NotificationOverlayCanvas mainOverlayCanvas = null!;

    /// <summary>The latest message of each sender.</summary>
    private readonly Dictionary<string, T> latest = [];

    protected abstract NotificationOverlayType Kind { get; }

    protected abstract NotificationOverlayElement? Toast { get; }

    /// <summary>What a tap on the toast does, if anything.</summary>
    protected virtual Action? Tap => null;

    protected virtual float ShownSeconds => 3;

    protected bool AlreadyQueued => mainOverlayCanvas.AlreadyQueued;

    public virtual void Receive(T message)
    {
        if (SenderOf(message) is { } sender)
            latest[sender] = message;
        AddNotification(message);
    }

    public virtual void AddNotification(T message) => mainOverlayCanvas.RunQueue(Kind, () => ShowElement(message));

    public IEnumerator ShowElement(T message)
    {
        if (Toast is not { } toast || SenderOf(message) is { } sender && latest[sender] != message || !Prepare(message))
            yield break;
        toast.Item = message;
        toast.Show(true);
        yield return Pause.Seconds(ShownSeconds);
        toast.Show(false);
    }

    /// <summary>The player who has sent it. Of one player's messages that wait, only the latest is shown, so that nobody holds up all other notices.</summary>
    protected virtual string? SenderOf(T message) => null;

    /// <summary>Called when the toast's turn has come. False drops it.</summary>
    protected virtual bool Prepare(T message) => true;

    /// <summary>Whether a tap may open a screen now, and for which message.</summary>
    protected bool MayLead([NotNullWhen(true)] out T? message)
    {
        message = Toast?.Item as T;
        return message is not null && mainOverlayCanvas.MayLead(Kind);
    }

    /// <summary>Opens the screen that belongs to the message, if allowed, and hides the toast.</summary>
    protected void Lead(Action<T> open)
    {
        if (!MayLead(out var message))
            return;
        open(message);
        Toast!.Show(false);
    }

    protected override void OnCreated()
    {
        mainOverlayCanvas = GetComponent<NotificationOverlayCanvas>()!;
        messenger.Register(this);
        if (Tap is not { } tap || Toast?.GetComponent<ListElementPrimaryButton>() is not { } primary)
            return;
        primary.Button.OnClick.RemoveAllListeners();
        primary.Button.OnClick.AddListener(tap);
    }

    protected override void OnDestroyed() => messenger.UnregisterAll(this);
}
