using Brindle.Battle;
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
            call.World.Plan<HouseHour>(house, call.World.Find<HouseBook>(house) is { Fish.Count: > 0 } ? NextAfter(call.Now) : NextAfter(call.Now - Constants.SECONDS_IN_DAY));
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
            if (call.Content.HourOn(shard, time) == HouseGift.Hour && neighbours.OrderByDescending(x => house.Members[x].Role.CanGift()).FirstOrDefault() is { } sender)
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

/// <summary>Lets a neighbour with the right role answer players' applications after some minutes. Once no player with that role comes any more, any neighbour does it.</summary>
internal sealed class ReadApplications : Job
{
    private const long SecondsAway = 3 * Constants.SECONDS_IN_DAY;

    /// <summary>Plans the answers, if a player waits for one. Houses ask for it every hour, since officers come and go.</summary>
    public static void Plan(GuildIncidental house, HouseBook book, Call call)
    {
        if (book.Applicants.Keys.Any(x => !call.World.IsNeighbour(x)) && HasReader(house, call) && !call.World.IsPlanned<ReadApplications>(house.Gid!))
            call.World.Plan<ReadApplications>(house.Gid!, call.Now + call.Chance.Next(40, 240));
    }

    public override void Run(Call call, string subject, long due)
    {
        if (call.World.Find<GuildIncidental>(subject) is not { Members: { } members } house || !HasReader(house, call))
            return;
        var book = HouseBook.Of(subject, call.World);
        // Neighbours who knock wait for a player.
        foreach (var uid in book.Applicants.Keys.Where(x => !call.World.IsNeighbour(x)).ToArray())
        {
            book.Applicants.Remove(uid);
            if (call.FindPlayer(uid) is not { Profile.Gid: null })
                continue;
            if (members.Count < house.GuildMaxMembers && !House.IsUnwelcome(uid, house, call.World))
                House.LetIn(house, uid, call);
            else
                HouseOffice.Decline(uid, house, call);
        }
        book.Save(subject, call.World);
    }

    private static bool HasReader(GuildIncidental house, Call call)
    {
        var officers = house.Members!.Where(static x => x.Value.Role.CanApprove()).Select(static x => x.Key).ToArray();
        return officers.Any(x => call.World.IsNeighbour(x))
            || house.Members!.Keys.Any(x => call.World.IsNeighbour(x)) && !officers.Any(x => CommonUtils.IsWaiting((call.World.See<UserDataIncidental>(x)?.LastLogin ?? 0) + SecondsAway, call.Now, SecondsAway));
    }
}

/// <summary>Lets neighbours from other houses apply to a player's, until enough live there.</summary>
internal sealed class SeekHouse : Job
{
    private const int MinutesToSecond = 4;
    private const long SecondsToNext = 6 * 3600;

    /// <summary>While so many wait at the door, no neighbour joins them.</summary>
    private const int MostWaiting = 10;

    /// <summary>Lets somebody move out by their own wish, so that others may come. A place that a member has cleared stays free: it is kept for friends.</summary>
    public static void MoveOut(string uid, World world, long now)
    {
        var former = world.See<UserDataIncidental>(uid)?.Gid;
        Residence.Leave(uid, world);
        GoOn(former, world, now);
    }

    /// <summary>Neighbours look for the house again, if a player leads it.</summary>
    public static void GoOn(string? id, World world, long now)
    {
        if (House.Of(id, world) is { } house && house.Members!.Any(x => x.Value.Role == GuildRole.GrandMaster && !world.IsNeighbour(x.Key)) && !world.IsPlanned<SeekHouse>(id!))
            world.Plan<SeekHouse>(id!, now + SecondsToNext);
    }

    public override void Run(Call call, string subject, long due)
    {
        if (call.World.Find<GuildIncidental>(subject) is not { Members: { } members } house || House.ShardOf(house, call) is not { } shard || members.Count >= HouseRules.Of(call.Content).MembersSought)
            return;
        var book = HouseBook.Of(subject, call.World);
        var isCrowded = house.GuildType == GuildType.Closed && book.Applicants.Count >= MostWaiting;
        if (!isCrowded && FindSomebody(shard, house, book, call) is { } uid)
        {
            if (house.GuildType == GuildType.Open)
            {
                if (House.Of(call.PlayerOf(uid).Profile.Gid, call.World) is { } former)
                    HouseTalk.Say(HouseTalk.Goodbye, uid, former, null, call);
                MoveOut(uid, call.World, call.Now);
                House.Enter(house, uid, GuildRole.Knight, call);
            }
            else
                HouseOffice.Knock(uid, book, house, call);
        }
        // Two neighbours apply at once, so that the founder isn't alone; more follow later.
        var isFirst = members.Count + book.Applicants.Count < 3;
        call.World.Plan<SeekHouse>(subject, isFirst ? due + MinutesToSecond * 60 : call.Now + call.Chance.Next(6 * 3600, 18 * 3600));
    }

    /// <summary>Finds a neighbour of about the members' strength with a character nobody has here, an ordinary member of a house that is large enough.</summary>
    private static string? FindSomebody(int shard, GuildIncidental house, HouseBook book, Call call)
    {
        var members = house.Members!;
        var powers = Standings.In(shard, Standing.TotalPower);
        var power = members.Keys.Max(x => call.World.ValueIn(powers, x) ?? 0);
        var faces = Neighbours.FacesOf(members.Keys.Concat(book.Applicants.Keys), call);
        return call.World.Survey(Standings.In(shard, Standing.Neighbours))
            .Where(x => !members.ContainsKey(x.Member) && !book.Applicants.ContainsKey(x.Member) && call.World.Find<Neighbour>(x.Member) is not ({ CameToPlayer: true } or { StaysBehind: true }))
            .OrderBy(x => book.TurnedAway.Contains(x.Member))
            .ThenBy(x => faces.Overlaps(Neighbours.FacesOf([x.Member], call)))
            .ThenBy(x => Math.Abs(x.Value - power) + call.Chance.Next(1000))
            .Select(x => x.Member)
            .FirstOrDefault(x => call.World.Find<UserDataIncidental>(x) is { } profile && !House.IsUnwelcome(x, house, call.World)
                && (profile.Gid is null || House.Of(profile.Gid, call.World)?.Members is { Count: > 5 } home && home.GetValueOrDefault(x)?.Role == GuildRole.Knight));
    }
}
