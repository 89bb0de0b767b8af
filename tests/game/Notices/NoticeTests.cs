using System.Text.RegularExpressions;
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;
using Nightlore.Tests.Screens;
using Xunit;

namespace Nightlore.Tests.Notices;

public sealed class NoticeTests : IDisposable
{
    private readonly ManualClock clock = new();

    public NoticeTests() => Clock.Current = clock;

    public void Dispose() => Clock.Current = TimeProvider.System;

    [Fact]
    public void What_happens_to_others_drops_in_at_home()
    {
        using var played = new PlayedScreen("Home");
        var (scene, messenger, me) = (played.Scene, played.Get<IMessenger>(), played.Get<PlayerDataService>());
        // No notices appear on the first night.
        me.LocalSaveData!.SetClientVariables(new Dictionary<ClientVariable, string> { [ClientVariable.TutorialStatus] = $"{(int)TutorialStatus.EndDone}" });
        scene.Run(1);
        // The player's own earthquakes and guests aren't shown. All other notices appear one after the other.
        Tell(nameof(ServerNotificationKeys.EarthquakeFormatKey), me.Uid!, "Me");
        Tell("Guest1", me.Uid!, "Me", "CharAshAcademy");
        Tell(nameof(ServerNotificationKeys.ArenaTopSwapFormatKey), "YOU", "<b>{0}", "Nettle", "2");
        Tell("Guest0", "YOU", "Pell", "CharAshAcademy");
        Tell("ChallengeWon", "", "Nettle");

        scene.Run(1);
        // The name is escaped, because the label reads markup.
        Assert.Equal("&lt;b>{0} has taken place 2 in the arena.", scene.Text("NoticeToast/Text"));
        Assert.True(scene.Find<Image>("Badge/Picture").Enabled);
        Assert.Equal(1, scene.Find<CanvasGroup>("NoticeToast").Alpha);
        played.SavePicture("notice");
        scene.Run(3);
        Assert.Contains("your neighbour Pell", scene.Text("NoticeToast/Text"));
        scene.Run(3);
        Assert.Equal("Nettle challenged your team. Yours won.", scene.Text("NoticeToast/Text"));
        Assert.False(scene.Has("NoticeToast/Badge"));
        scene.Run(4);
        Assert.False(scene.Find<CanvasGroup>("NoticeToast").BlocksRaycasts);

        clock.Advance(600);
        me.User!.BlockSSRGet = true;
        Tell("Guest0", "YOU", "Pell", "CharAshAcademy");
        Tell(nameof(ServerNotificationKeys.FullyAwakenFormatKey), "YOU", "Pell", "CharAshAcademy");
        scene.Run(1);
        // Only rare guests are switched off.
        Assert.Equal("Ash is wide awake at Pell's. Nobody else there sleeps now.", scene.Text("NoticeToast/Text"));
        scene.Click("NoticeToast");
        Assert.IsNotType<HouseView>(played.Current);

        scene.Run(3);
        Tell("HouseOpened", "", "Lamp 413");
        scene.Run(1.5);
        played.SavePicture("notice-house");
        scene.Click("NoticeToast");
        played.Until(() => played.Current is HouseView);

        void Tell(string key, string uid, params string[] args) => messenger.Send(new ServerNotificationMessage(key, [.. args], uid));
    }

    [Fact]
    public void Neither_old_notices_nor_a_hundred_invitations_hold_up_what_is_new()
    {
        using var played = new PlayedScreen("Home");
        var (scene, messenger) = (played.Scene, played.Get<IMessenger>());
        played.Get<PlayerDataService>().LocalSaveData!.SetClientVariables(
            new Dictionary<ClientVariable, string> { [ClientVariable.TutorialStatus] = $"{(int)TutorialStatus.EndDone}" });
        scene.Run(1);
        messenger.Send(NotificationBlockMessage.Block(NotificationOverlayType.ServerNotification));
        Tell("Nettle");
        scene.Run(0.5);
        clock.Advance(700);
        Tell("Pell");
        messenger.Send(NotificationBlockMessage.Unblock(NotificationOverlayType.ServerNotification));
        scene.Run(1.5);
        Assert.Equal("Pell challenged your team. Yours won.", scene.Text("NoticeToast/Text"));
        scene.Run(3);

        // Invitations to a raid wait as well, but only for two minutes.
        messenger.Send(NotificationBlockMessage.Block(NotificationOverlayType.RaidInvite));
        messenger.Send(new RaidInviteMessage { Message = "Nettle" });
        scene.Run(0.5);
        clock.Advance(100);
        messenger.Send(new RaidInviteMessage { Message = "Pell" });
        scene.Run(0.5);
        clock.Advance(100);
        messenger.Send(NotificationBlockMessage.Unblock(NotificationOverlayType.RaidInvite));
        scene.Run(1.5);
        Assert.StartsWith("Pell", scene.Text("RaidToast/Text"), StringComparison.Ordinal);
        scene.Run(7);

        for (var i = 0; i < 100; i++)
            messenger.Send(new RaidInviteMessage { Message = "Pell", RaidID = $"{i}" });
        Tell("Quill");
        scene.Run(18);
        Assert.Equal("Quill challenged your team. Yours won.", scene.Text("NoticeToast/Text"));

        void Tell(string name) => messenger.Send(new ServerNotificationMessage("ChallengeWon", [name], ""));
    }

    /// <summary>Players would never notice a flag without a dot.</summary>
    [Fact]
    public void Every_flag_has_a_dot_somewhere()
    {
        // A shop's dot gets the shop's name by code.
        string[] without = [NotificationFlags.AccessoryExchange];
        var flags = typeof(NotificationFlags).GetFields().Where(static x => x.IsLiteral).Select(static x => (string)x.GetRawConstantValue()!);
        var templates = Directory.GetFiles(Path.Combine(Engine.ContentFolder.Find(), "templates"), "*.xml", SearchOption.AllDirectories)
            .Select(File.ReadAllText);
        var shown = templates.SelectMany(static x => Regex.Matches(x, "Flags=\"([^\"]*)\"")).SelectMany(static x => x.Groups[1].Value.Split(',')).ToHashSet();
        Assert.Empty(flags.Except(without).Except(shown));
    }

    [Fact]
    public void Red_dots_show_what_the_server_tells()
    {
        using var played = new PlayedScreen("Home");
        var dots = played.Get<NLNotificationBubbleService>();
        dots.SetFlagInt(NotificationFlags.RaidAttempts, 3);
        dots.SetFlag(NotificationFlags.Bag);
        dots.SyncBubblesAsync();
        played.Until(() => !dots.AllFlags.Contains(NotificationFlags.RaidAttempts));
        Assert.Contains(NotificationFlags.Bag, dots.AllFlags);
        Assert.True(dots.GetFlagInt(NotificationFlags.BannerChests, 0) > 0);

        // What was taken while the server was being asked isn't there any more.
        dots.SetFlagInt(NotificationFlags.RaidAttempts, 3);
        dots.SyncBubblesAsync();
        played.Get<IMessenger>().Send(new NotificationBubbleViewedMessage(NotificationFlags.BannerChests));
        played.Until(() => !dots.AllFlags.Contains(NotificationFlags.RaidAttempts));
        Assert.DoesNotContain(NotificationFlags.BannerChests, dots.AllFlags);
    }
}
