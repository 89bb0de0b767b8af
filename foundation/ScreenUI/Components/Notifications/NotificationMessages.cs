using CommunityToolkit.Mvvm.Messaging;

namespace Brindle;

/// <summary>Raises a flag from anywhere, with one value at most.</summary>
public sealed class NotificationBubbleMessage(string flag)
{
    public NotificationBubbleMessage(string flag, bool value) : this(flag) => BoolValue = value;

    public NotificationBubbleMessage(string flag, float value) : this(flag) => FloatValue = value;

    public NotificationBubbleMessage(string flag, int value) : this(flag) => IntValue = value;

    public NotificationBubbleMessage(string flag, string value) : this(flag) => StringValue = value;

    public NotificationBubbleMessage(string flag, object value) : this(flag) => ObjectValue = value;

    public string Flag { get; } = flag;
    public bool? BoolValue { get; }
    public float? FloatValue { get; }
    public int? IntValue { get; }
    public string? StringValue { get; }
    public object? ObjectValue { get; }
}

/// <summary>Clears a flag: the player has seen it.</summary>
public sealed record NotificationBubbleViewedMessage(string Flag);

public sealed record NotificationDotChangedMessage(INotificationBubbleService Service);

/// <summary>Callbacks of a dot that code drives, without any flag.</summary>
public sealed class NotificationDotRuntime
{
    public Action<bool>? OnNotificatonChanged;
    public Action? MarkViewed;
}

public interface INotificationDotReceiver
{
    void OnNotificationDotChanged(NotificationDotChangedMessage message);
}

/// <summary>Dots that are cleared while a request is on its way. Its answer may have left before, so it can't light them again.</summary>
public sealed class ClearedDots : IDisposable
{
    private readonly HashSet<string> flags = [];
    private readonly IMessenger messenger;

    public ClearedDots(IMessenger messenger)
    {
        this.messenger = messenger;
        messenger.Register<ClearedDots, NotificationBubbleViewedMessage>(this, static (x, cleared) => x.flags.Add(cleared.Flag));
    }

    public bool Contains(string flag) => flags.Contains(flag);

    public void Dispose() => messenger.UnregisterAll(this);
}

public static class NotificationDotExtensions
{
    /// <summary>Shows the dots of a flag while something waits for the player, else hides them.</summary>
    public static void ShowDot(this IMessenger messenger, string flag, bool isWaiting = true)
    {
        if (isWaiting)
            messenger.Send(new NotificationBubbleMessage(flag));
        else
            messenger.Send(new NotificationBubbleViewedMessage(flag));
    }
}
