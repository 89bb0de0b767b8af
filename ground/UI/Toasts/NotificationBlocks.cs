using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Counts who holds which toasts back. It counts from the game's first screen on, long before there are toasts.</summary>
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

    /// <summary>Told whether something was blocked or freed.</summary>
    public event Action<bool>? Changed;

    /// <summary>The counting begins with the object itself.</summary>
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
