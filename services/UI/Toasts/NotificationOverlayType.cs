using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The kinds of toast.</summary>
[Flags]
public enum NotificationOverlayType
{
    Warning = 1,
    RelationshipUnlocked = 2,
    ChatMessage = 4,
    ServerNotification = 8,
    MissionClaimed = 16,
    RaidInvite = 32,
    StoryChatMessage = 64,
}

/// <summary>Every block needs its unblock: they are counted for each kind.</summary>
public sealed class NotificationBlockMessage
{
    public NotificationOverlayType NotificationType { get; init; }
    public bool BlockEnabled { get; init; }

    public static NotificationBlockMessage Block(NotificationOverlayType types) => new() { NotificationType = types, BlockEnabled = true };

    public static NotificationBlockMessage Unblock(NotificationOverlayType types) => new() { NotificationType = types };
}

public static class NotificationOverlayTypeExtensions
{
    /// <summary>Whether a blocked toast of this kind is shown later, or dropped.</summary>
    public static bool RequeueNotificationType(this NotificationOverlayType type) =>
        type is NotificationOverlayType.ServerNotification or NotificationOverlayType.RelationshipUnlocked or NotificationOverlayType.RaidInvite;

    /// <summary>Blocks toasts of these kinds until the result is disposed.</summary>
    public static IDisposable HoldBack(this IMessenger messenger, NotificationOverlayType types)
    {
        messenger.Send(NotificationBlockMessage.Block(types));
        return new Release(() => messenger.Send(NotificationBlockMessage.Unblock(types)));
    }
}
