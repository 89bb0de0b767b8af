using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>On a screen's template: how the screen stands to the player header and to the toasts.</summary>
public sealed class HudAttachmentOverrideSettings : Component
{
    [Authored] private BooleanStack m_ShowPlayerHeader = BooleanStack.Inherit;
    [Authored] private BooleanStack m_OverlayAboveHUD = BooleanStack.Inherit;

    /// <summary>Kinds of toast that wait or fall away while the screen exists.</summary>
    [Authored] private NotificationOverlayType m_BlockNotifications;
    private IMessenger? messenger;

    public BooleanStack ShowPlayerHeader => m_ShowPlayerHeader;
    public BooleanStack OverlayAboveHUD => m_OverlayAboveHUD;
    public NotificationOverlayType BlockNotifications => m_BlockNotifications;

    [Inject]
    public void Constructor(IMessenger hub) => messenger = hub;

    protected override void OnCreated()
    {
        if (m_BlockNotifications != 0)
            messenger?.Send(NotificationBlockMessage.Block(m_BlockNotifications));
    }

    protected override void OnDestroyed()
    {
        if (m_BlockNotifications != 0)
            messenger?.Send(NotificationBlockMessage.Unblock(m_BlockNotifications));
    }
}
