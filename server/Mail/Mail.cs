using Duskmere;

namespace Nightlore.Server;

/// <summary>Letters with presents, such as prizes that a player won while offline.</summary>
public static class Mail
{
    private const string Birthday = "birthday";

    /// <summary>Whoever stays away for longer gets no letters about what comes every day.</summary>
    private const long SecondsOfDailyLetters = 7 * Constants.SECONDS_IN_DAY;

    /// <param name="letter">The kind of letter, such as "ArenaNight". Its texts are in the table "Letters".</param>
    /// <param name="places">Values for the placeholders in the texts, which may be written by players.</param>
    public static void Send(Call call, string uid, string letter, PackagePayout present, params string[] places) =>
        Send(call, uid, letter, present, places, keys: []);

    /// <param name="keys">The numbers of those values that are keys of texts. One value may have several keys, with spaces between them.</param>
    public static void Send(Call call, string uid, string letter, PackagePayout present, string[] places, int[] keys)
    {
        // Neighbours read no letters.
        if (call.World.IsNeighbour(uid))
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
            DescriptionKeys = [.. keys],
            Payout = new(present),
        });
        call.World.Store(uid, mailbox);
    }

    /// <summary>Sends what comes every day. Players who are away get the present without a letter.</summary>
    /// <param name="at">The day's time. A server that was off makes up for it later.</param>
    public static void SendDaily(Call call, Player player, long at, string letter, PackagePayout present, string[] places, params int[] keys)
    {
        if (IsAway(player, at))
            player.Receive(present);
        else
            Send(call, player.Uid, letter, present, places, keys);
    }

    public static bool IsAway(Player player, long at) => player.ProfileSeen.LastLogin < at - SecondsOfDailyLetters;

    /// <summary>Sends the presents for a number of days played, for coming back after a long time, and for a birthday.</summary>
    /// <param name="daysAway">Days since the last login; null for a new player.</param>
    internal static void SendPresents(Call call, long? daysAway)
    {
        var (player, rules) = (call.Player, MailRules.Of(call.Content));
        var nights = player.Done(Deed.LogIn);
        if (rules.ByDay.GetValueOrDefault((int)nights) is { } forNights)
            Send(call, player.Uid, forNights, call.Content.Payout(forNights), $"{nights}");
        if (rules.AfterDaysAway.Where(x => x.Key <= daysAway).OrderBy(x => x.Key).LastOrDefault().Value is { } missed)
            Send(call, player.Uid, missed, call.Content.Payout(missed));

        var today = DateTime.UnixEpoch.AddDays(player.Today);
        if (!IsBirthday(player.Profile, today) || player.DaysOf(Birthday).Any(x => DateTime.UnixEpoch.AddDays(x).Year == today.Year))
            return;
        player.Use(Birthday, most: 1, Period.Day);
        Send(call, player.Uid, "Birthday", call.Content.Payout(rules.Birthday));
    }

    /// <summary>Tells a player by letter, once, that something was lost because its record was unreadable.</summary>
    internal static void TellOfLoss(string? uid, Call call)
    {
        if (uid is not null && call.World.DropUnreadable(uid) > 0)
            Send(call, uid, "LostPage", new());
    }

    /// <summary>
    /// Deletes old letters, and gives the player their presents. Call it only where the answer lists the remaining ones,
    /// so that every letter that the game shows can be claimed.
    /// </summary>
    internal static Mailbox PayOutOld(Call call)
    {
        var (player, mailbox) = (call.Player, call.World.Get<Mailbox>(call.Player.Uid));
        // Only days with a login count, so neither a long absence nor a wrong clock deletes a present.
        var oldest = player.DaysOf(Deed.LogIn).OrderDescending().ElementAtOrDefault(MailRules.Of(call.Content).KeepDays - 1);
        var old = mailbox.Letters.FindAll(x => call.Content.DayOn(player.ProfileSeen.Shard, x.Utx) < oldest);
        if (old.Count == 0)
            return mailbox;
        mailbox.Letters.RemoveAll(old.Contains);
        call.World.Store(player.Uid, mailbox);
        old.ForEach(x => player.Receive(x.Payout!));
        return mailbox;
    }

    /// <summary>A birthday on February 29th is on the 28th in other years.</summary>
    private static bool IsBirthday(UserDataIncidental profile, DateTime today) =>
        profile.BirthMonth == today.Month && today.Day == Math.Min(profile.BirthDay, DateTime.DaysInMonth(today.Year, today.Month));
}

/// <summary>A player's letters. The game gets all of them whenever one comes or goes.</summary>
public sealed class Mailbox
{
    /// <summary>The newest first.</summary>
    public List<MailboxRow> Letters { get; set; } = [];
}

/// <summary>Packages that are sent by letter. The letter's texts have the package's name.</summary>
public sealed class MailRules
{
    /// <summary>Days with a login after which a letter is deleted.</summary>
    public int KeepDays { get; set; }

    /// <summary>By the number of days on which the player came.</summary>
    public Dictionary<int, string> ByDay { get; set; } = [];
    public Dictionary<int, string> AfterDaysAway { get; set; } = [];
    public string Birthday { get; set; } = "";

    /// <summary>The number of different texts for each letter.</summary>
    internal Dictionary<string, int> Letters { get; private set; } = [];

    internal static MailRules Of(WorldContent content) => content.Once(static x =>
    {
        var rules = x.Read<MailRules>("Server/Mail.json");
        rules.Letters = x.Read<Dictionary<string, int>>("Server/Letters.json");
        return rules;
    });
}
