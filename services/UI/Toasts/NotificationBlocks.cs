using CommunityToolkit.Mvvm.Messaging;

namespace Nightlore;

/// <summary>Counts the blocks of each kind of toast. It exists from the game's first screen on, long before the HUD.</summary>
public sealed class NotificationBlocks : Brindle.IGameEntryBeforeInitialization, IRecipient<NotificationBlockMessage>, IDisposable
{
    private static readonly NotificationOverlayType[] types = Enum.GetValues<NotificationOverlayType>();

    private readonly Dictionary<NotificationOverlayType, int> counts = [];
    private readonly IMessenger messenger;

    public NotificationBlocks(IMessenger messenger)
    {
        this.messenger = messenger;
        messenger.Register(this);
    }

    /// <summary>Called with true after a block, and with false after an unblock.</summary>
    public event Action<bool>? Changed;

    /// <summary>Empty on purpose: the service counts from its construction on.</summary>
    public void OnBeforeInitialize() { }

    public void Dispose() => messenger.UnregisterAll(this);

    public bool IsBlocked(NotificationOverlayType type) => counts.GetValueOrDefault(type) > 0;

    public void Receive(NotificationBlockMessage message)
    {
        foreach (var type in types)
        {
            if ((message.NotificationType & type) != type)
                continue;
            if (message.BlockEnabled)
                counts[type] = counts.GetValueOrDefault(type) + 1;
            else if (counts.TryGetValue(type, out var count))
                counts[type] = Math.Max(count - 1, 0);
        }
        Changed?.Invoke(message.BlockEnabled);
    }
}
