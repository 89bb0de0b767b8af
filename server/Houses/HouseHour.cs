using Duskmere;

namespace Nightlore.Server;

/// <summary>An hour in a house where players live: neighbours fish, cats come and go, and somebody may write a new notice.</summary>
internal sealed class HouseHour : Job
{
    private const int SecondsPerHour = 3600;

    /// <summary>Ten minutes before the full hour, so that a neighbour can still send a gift that no player has sent.</summary>
    private const int Minute = 50;

    /// <summary>Fish and cats of earlier hours aren't made up for.</summary>
    private const int MostHours = 72;

    /// <summary>Gifts are made up for from the last hour played on: later ones than these reach nobody by letter.</summary>
    private const long SecondsOfGifts = 8 * Constants.SECONDS_IN_DAY;

    /// <summary>Starts a house's hours with one day made up for, so that there are fish and perhaps a cat.</summary>
    public static void WakeUp(string house, Call call)
    {
        if (!call.World.IsPlanned<HouseHour>(house))
            call.World.Plan<HouseHour>(house,
                call.World.Find<HouseBook>(house) is { Fish.Count: > 0 } ? NextAfter(call.Now) : NextAfter(call.Now - Constants.SECONDS_IN_DAY));
    }

    /// <summary>Whether an hour is recent enough for notices. Hours that are made up for stay silent.</summary>
    public static bool IsNews(long time, Call call) => time > call.Now - SecondsPerHour;

    public override void Run(Call call, string subject, long due)
    {
        if (Residence.Review(subject, call.World) is not { } house || House.ShardOf(house, call) is not { } shard)
            return;
        var players = house.Members!.Keys.Where(x => !call.World.IsNeighbour(x)).ToArray();
        if (players.Length == 0)
            return;
        var book = HouseBook.Of(subject, call.World);
        if (!book.IsSoughtAgain)
        {
            book.IsSoughtAgain = true;
            SeekHouse.GoOn(subject, call.World, call.Now);
        }
        var neighbours = house.Members.Keys.Except(players).ToArray();
        // Notices about earlier hours don't concern members who have moved in since.
        var residents = players.Where(x => house.Members[x].JoinUTX <= due).ToArray();
        for (var time = due; time <= call.Now; time += SecondsPerHour)
        {
            var isRecent = time >= call.Now - MostHours * SecondsPerHour;
            if (!isRecent && time > due + SecondsOfGifts)
                continue;
            if (isRecent)
                Fish(neighbours.Length, book, residents, shard, time, call);
            HouseGift.SendAfter(house, book, players, shard, time, call);
            if (isRecent)
                Cats.PassHour(book, players, x => house.Members[x].JoinUTX, call.Content.HourOn(shard, time), time, call);
            // Where only players have an office, any neighbour stands in for them.
            if (call.Content.HourOn(shard, time) == HouseGift.Hour
                && neighbours.OrderByDescending(x => house.Members[x].Role.CanGift()).FirstOrDefault() is { } sender)
            {
                if (!HouseGift.Send(subject, book, time, call.PlayerOf(sender), call) || !IsNews(time, call))
                    continue;
                foreach (var player in players)
                    Notice.TellOne(call, player, NotificationType.GuildReward, "HouseGift");
                HouseTalk.SaySomebody(HouseTalk.Gift, house, sender, call);
            }
        }
        book.Save(subject, call.World);
        ReadApplications.Plan(house, book, call);
        WriteNotice(house, neighbours, residents, shard, (call.Now - due) / SecondsPerHour + 1, call);
        call.World.Plan<HouseHour>(subject, NextAfter(call.Now));
    }

    /// <summary>Neighbours catch about one fish a day each.</summary>
    private static void Fish(int neighbours, HouseBook book, string[] residents, int shard, long time, Call call)
    {
        var (rules, day) = (HouseRules.Of(call.Content), call.Content.DayOn(shard, time));
        for (var i = 0; i < neighbours; i++)
        {
            if (call.Chance.Next(24) != 0 || book.CaughtOn(day) >= neighbours)
                continue;
            var fish = rules.DrawFish(call.Chance);
            book.Catch(fish, day, time - call.Chance.Next(SecondsPerHour), rules);
            foreach (var player in IsNews(time, call) ? residents : [])
                Notice.TellOfFish(call, player, fish);
        }
    }

    /// <summary>Replaces a notice only if a neighbour has written it.</summary>
    private static void WriteNotice(GuildIncidental house, string[] neighbours, string[] residents, int shard, long hours, Call call)
    {
        var texts = call.Content.Neighbours.Texts[Neighbours.LanguageOf(shard, call)];
        var lines = texts.Notices;
        var isFree = house.Message is not { Length: > 0 } present || texts.FormerNotices.Contains(present);
        var mayWrite = neighbours.Any(x => house.Members![x].Role.CanUpdateSettings(minTotalPower: false, autoAccept: false, intro: false, message: true));
        if (!mayWrite || !isFree && !lines.Contains(house.Message!))
            return;
        if (!isFree && call.Chance.Next(1000) >= 1000 * Math.Min(1, hours * HouseRules.Of(call.Content).NoticesPerDay / 24))
            return;
        var others = lines.Where(x => x != house.Message).ToArray();
        (house.Message, house.MessageLastChange) = (others[call.Chance.Next(others.Length)], call.Now);
        foreach (var resident in residents)
            Notice.TellOne(call, resident, NotificationType.GuildNotice, "HouseNotice");
        Residence.Save(house, call.World);
    }

    public override long? PlanAnew(Call call, string subject) => NextAfter(call.Now);

    private static long NextAfter(long now) => now - now % SecondsPerHour + Minute * 60 + (now % SecondsPerHour < Minute * 60 ? 0 : SecondsPerHour);
}
