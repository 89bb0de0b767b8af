using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Widgets;

public sealed class RedDotTests
{
    [Fact]
    public void Dots_follow_their_flags()
    {
        using var scene = WidgetScene.Open("Red dots");
        string Shown() => string.Join(" ", new[] { "LettersDot", "GuildDot", "CampusDot", "NewsDot" }.Where(x => scene.Alpha(x) == 1));
        Assert.Equal("NewsDot", Shown());
        scene.Click("Mailbox");
        Assert.Equal("LettersDot NewsDot", Shown());
        scene.Click("GuildLogin");
        Assert.Equal("LettersDot GuildDot CampusDot NewsDot", Shown());
        scene.Keep("red-dots");

        // A dot that was inactive is up to date when it is activated again.
        scene.Object("LettersDot").SetActive(false);
        var letters = scene.Object("Letters");
        scene.Click("Mailbox");
        letters.GetComponentsInChildren<NotificationDot>()[0].SceneObject.SetActive(true);
        Assert.Equal("GuildDot NewsDot", Shown());

        var dot = scene.Find<NotificationDot>("GuildDot");
        dot.SetOverride(false);
        dot.ClearOverride();
        Assert.Equal("NewsDot", Shown());
        scene.Click("Mailbox");
        Assert.Equal("LettersDot GuildDot CampusDot NewsDot", Shown());
        dot.MarkViewed();
        Assert.Equal("LettersDot NewsDot", Shown());
    }

    private sealed class Ear : INotificationDotReceiver
    {
        public int Heard;

        public void OnNotificationDotChanged(NotificationDotChangedMessage message) => Heard++;
    }

    [Fact]
    public void The_service_keeps_numbers_tells_once_and_forgets_the_dead()
    {
        using var host = new Host();
        var messenger = host.Part<GameMessenger>().Messenger;
        using var service = new NotificationBubbleServiceBase(messenger);
        var (ear, other) = (new Ear(), new Ear());
        var owner = new SceneObject("Owner");
        service.Add(ear, null);
        service.Add(ear, null);
        service.Add(other, owner, dontNotify: true);
        Assert.Equal((1, 0, 2), (ear.Heard, other.Heard, service.Recievers.Count));

        messenger.Send(new NotificationBubbleMessage("CatGifts", 3));
        messenger.Send(new NotificationBubbleMessage("CatGifts"));
        Assert.Equal((3, 3), (ear.Heard, service.GetFlagInt("CatGifts", -1)));
        service.SetFlag("Bag", dontNotify: true);
        service.MarkViewed(["Bag", "CatGifts"]);
        Assert.Equal((4, -1), (ear.Heard, service.GetFlagInt("CatGifts", -1)));
        Assert.True(service.All([]) && !service.Any([]) && !service.AllFlags.Any());

        owner.DestroyNow();
        service.Remove(new Ear());
        Assert.Equal(2, service.Recievers.Count);
        service.Remove(ear);
        Assert.Empty(service.Recievers);
    }
}
