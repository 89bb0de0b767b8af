using Duskmere;

namespace Nightlore.Server;

/// <summary>Letters with presents. Whatever a player wins while away comes so, and waits.</summary>
public static class Mail
{
    private const string Birthday = "birthday";

    /// <param name="letter">What it is written for, such as "ArenaNight". Its texts stand in the table "Letters".</param>
    /// <param name="places">What the texts leave open, in their order. Words that players wrote may stand in it.</param>
    public static void Send(Call call, string uid, string letter, PackagePayout present, params string[] places)
    {
        // Neighbours never look.
        if (call.World.Find<Neighbour>(uid) is not null)
            return;
        var ways = MailRules.Of(call.Content).Letters.GetValueOrDefault(letter);
        if (ways == 0)
            throw new ContentException($"Server/Letters.json doesn't say how many letters there are for \"{letter}\".");
        var mailbox = call.World.Get<Mailbox>(uid);
        mailbox.Letters.Insert(0, new()
        {
            Id = Player.CreateId(),
            Utx = call.Now,
            Description = $"Letters/{letter}{call.Chance.Next(ways)}",
            DescriptionArgs = [.. places],
            Payout = new(present),
        });
        call.World.Store(uid, mailbox);
    }

    /// <summary>What the school sends by itself: on the first day that a player comes on the day, after a long time away, and on a birthday.</summary>
    /// <param name="daysAway">Since the last day on which the player came; none on the very first.</param>
    internal static void SendPresents(Call call, long? daysAway)
    {
        var (player, rules) = (call.Player, MailRules.Of(call.Content));
        var nights = player.Done(Deed.LogIn);
        if (rules.ByDay.GetValueOrDefault((int)nights) is { } forNights)
            Send(call, player.Uid, forNights, call.Content.Payout(forNights), $"{nights}");
        if (rules.AfterDaysAway.Where(x => x.Key <= daysAway).OrderBy(x => x.Key).LastOrDefault().Value is { } missed)
            Send(call, player.Uid, missed, call.Content.Payout(missed));

        var today = DateTime.UnixEpoch.AddDays(player.Today);
        if (!IsBirthday(player.Profile, today) || player.Used(Birthday, Period.Day) > 0)
            return;
        player.Use(Birthday, most: 1, Period.Day);
        Send(call, player.Uid, "Birthday", call.Content.Payout(rules.Birthday));
    }

    /// <summary>Whoever has lost something because it can't be read hears so, once.</summary>
    internal static void TellOfLoss(string? uid, Call call)
    {
        if (uid is not null && call.World.DropUnreadable(uid) > 0)
            Send(call, uid, "LostPage", new());
    }

    /// <summary>Takes away what has waited too long. Only when the game is told all that is left: what it shows, it can claim.</summary>
    internal static Mailbox Sort(Call call)
    {
        var (player, mailbox) = (call.Player, call.World.Get<Mailbox>(call.Player.Uid));
        // Only days on which the player came count: neither a long journey nor a clock that is ahead takes a present away.
        var days = player.DaysOf(Deed.LogIn).ToArray();
        if (mailbox.Letters.RemoveAll(x => days.Count(day => day > call.Content.DayOn(player.ProfileSeen.Shard, x.Utx)) >= MailRules.Of(call.Content).KeepDays) > 0)
            call.World.Store(player.Uid, mailbox);
        return mailbox;
    }

    /// <summary>Who was born on the 29th of February doesn't wait for four years.</summary>
    private static bool IsBirthday(UserDataIncidental profile, DateTime today) =>
        profile.BirthMonth == today.Month && today.Day == Math.Min(profile.BirthDay, DateTime.DaysInMonth(today.Year, today.Month));
}

/// <summary>Told whole whenever a letter comes or goes.</summary>
public sealed class Mailbox
{
    /// <summary>The newest first.</summary>
    public List<MailboxRow> Letters { get; set; } = [];
}

/// <summary>Which packages the school sends, each with a letter of the same name.</summary>
public sealed class MailRules
{
    /// <summary>On which the player comes.</summary>
    public int KeepDays { get; set; }

    /// <summary>By the number of days on which the player came.</summary>
    public Dictionary<int, string> ByDay { get; set; } = [];
    public Dictionary<int, string> AfterDaysAway { get; set; } = [];
    public string Birthday { get; set; } = "";

    /// <summary>How many ways there are to write each.</summary>
    internal Dictionary<string, int> Letters { get; private set; } = [];

    internal static MailRules Of(WorldContent content) => content.Once(static x =>
    {
        var rules = x.Read<MailRules>("Server/Mail.json");
        rules.Letters = x.Read<Dictionary<string, int>>("Server/Letters.json");
        return rules;
    });
}
