using Brindle;
using Duskmere;
using Nightlore.Tests.Screens;
using Xunit;

namespace Nightlore.Tests.Mail;

public sealed class MailboxTests
{
    [Fact]
    public void Everything_in_the_letters_is_taken_once_and_the_red_dot_goes()
    {
        using var played = new PlayedScreen("Mailbox");
        var (scene, mail, dots) = (played.Scene, played.Get<MailService>(), played.Get<INotificationBubbleService>());
        scene.Run(1);
        Assert.Contains(NotificationFlags.Mailbox, dots.AllFlags);
        var letters = mail.Mailbox;
        var subject = scene.Text("1 Letter/Texts/Subject");
        scene.Click("1 Letter");
        scene.Run(0.5);
        Assert.Equal(subject, scene.Text("0 Open/Subject"));
        played.SavePicture("mailbox");

        var inventory = played.Get<INLInventoryProvider>();
        var before = inventory.GetAmount("Tickets", "HouseMedal");
        scene.Click("TakeAll");
        played.Until(() => played.Popups.GetCurrentPopup() is RewardsLootView);
        scene.Run(1);
        scene.Click("Close");
        scene.Run(1);
        Assert.Equal(before + letters.Sum(x => x.Payout!.Tickets?.GetValueOrDefault("HouseMedal") ?? 0), inventory.GetAmount("Tickets", "HouseMedal"));
        Assert.DoesNotContain(NotificationFlags.Mailbox, dots.AllFlags);
        Assert.False(scene.Find<Engine.Button>("TakeAll").Interactable);
        Assert.Equal(1, scene.Find<Engine.CanvasGroup>("Nothing").Alpha);
        Assert.Empty(played.Complaints);
    }

    [Theory]
    [InlineData("20 20 15", "20 20 | 15")]
    [InlineData("30 19 1", "30 19 | 1")]
    [InlineData("30 20", "30 | 20")]
    [InlineData("60 1", "60 | 1")]
    [InlineData("", "")]
    public void Letters_are_claimed_in_batches_of_less_than_fifty_things(string letters, string batches)
    {
        var rows = letters.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(x => new MailboxRow { Payout = new() { Mobs = [.. Enumerable.Repeat("x", int.Parse(x, null))] } });
        Assert.Equal(batches, string.Join(" | ", MailBoxViewModel.BatchesOf(rows).Select(x => string.Join(' ', x.Select(y => y.Payout!.Mobs!.Count)))));
    }
}
