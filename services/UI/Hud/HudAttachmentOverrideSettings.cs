using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A screen template's settings for the player header and for toasts.</summary>
public sealed class HudAttachmentOverrideSettings : Component
{
    private IMessenger? messenger;

    [field: Authored] public BooleanStack ShowPlayerHeader { get; set; } = BooleanStack.Inherit;
    [field: Authored] public BooleanStack OverlayAboveHUD { get; private set; } = BooleanStack.Inherit;

    /// <summary>Kinds of toast that wait or fall away while the screen exists.</summary>
    [field: Authored] public NotificationOverlayType BlockNotifications { get; private set; }

    [Inject]
    public void Constructor(IMessenger hub) => messenger = hub;

    protected override void OnCreated()
    {
        if (BlockNotifications != 0)
            messenger?.Send(NotificationBlockMessage.Block(BlockNotifications));
    }

    protected override void OnDestroyed()
    {
        if (BlockNotifications != 0)
            messenger?.Send(NotificationBlockMessage.Unblock(BlockNotifications));
    }
}
