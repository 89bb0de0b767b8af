using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>While the game's window isn't looked at, sends chat messages and notices for the player to the desktop.</summary>
[GameService]
public sealed class Knocking : IGameEntryBeforeInitialization, IRecipient<ChatHeardMessage>, IDisposable
{
    private readonly IMessenger messenger;
    private readonly SDKService device;
    private readonly PlayerProfile player;
    private readonly IDesktopNotifications desktop;
    private readonly ILocalization localization;
    private readonly Host host = Host.Current;

    public Knocking(IMessenger messenger, SDKService device, PlayerProfile player, IDesktopNotifications desktop, ILocalization localization)
    {
        (this.messenger, this.device, this.player, this.desktop, this.localization) = (messenger, device, player, desktop, localization);
        messenger.Register(this);
    }

    /// <summary>Empty on purpose: the service listens from its construction on, and this makes the container construct it.</summary>
    public void OnBeforeInitialize()
    {
    }

    public void Receive(ChatHeardMessage heard)
    {
        var kind = heard.Message switch
        {
            { GiveStonesAmount: > 0 } => NotificationType.ChatGift,
            _ when heard.IsInHouse => NotificationType.GuildChat,
            { GroupKey: not null } => NotificationType.GroupChat,
            _ => NotificationType.DirectChat,
        };
        var text = kind == NotificationType.ChatGift ? localization.GetLocalizedString("Notices/ChatGift") : heard.Message.ChatBody;
        if (!player.IsNotificationBlocked(kind) && !string.IsNullOrEmpty(text))
            Knock(heard.Message.SourceName, text);
    }

    public void Knock(string title, string text)
    {
        if (device.NotificationsOn && !host.Part<Display>().HasFocus)
            desktop.ShowAsync(title, text).Forget();
    }

    public void Dispose() => messenger.UnregisterAll(this);
}
