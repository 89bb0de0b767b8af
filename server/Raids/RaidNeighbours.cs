using Duskmere;

namespace Nightlore.Server;

/// <summary>Neighbours open rooms, come in, get ready, start, and ask others to join.</summary>
internal static class RaidNeighbours
{
    /// <summary>So long nobody else comes after an invitation, and while one looks whom to ask.</summary>
    public const int SecondsKept = 120;

    private const long SecondsOfRoom = 900;
    private const long SecondsUnseen = 600;
    private const int Near = 12;
    private const int StrongerAsked = 30;

    /// <summary>Two of about the player's size, one smaller and one larger.</summary>
    private static readonly int[] sizes = [0, -1, 1, 0];

    /// <summary>From the first minute on there are rooms about as strong as the player.</summary>
    public static void OpenRooms(Player player, Call call)
    {
        var rules = RaidRules.Of(call.Content);
        var shard = player.ProfileSeen.Shard;
        var open = new List<RaidRoom>();
        foreach (var name in Enumerable.Range(0, rules.Monsters.Count).Select(RaidRules.NameOf))
        {
            foreach (var room in call.World.Top(RaidRoom.ListOf(shard, name), 100).Select(x => RaidRoom.Find(x.Member, call.World)).OfType<RaidRoom>().ToArray())
            {
                if (!CommonUtils.IsWaiting(room.Opened + SecondsOfRoom, call.Now, SecondsOfRoom) && room.State.UserMobs!.Keys.All(x => call.World.Find<Neighbour>(x) is not null))
                    Close(room, call);
                else if (call.World.Find<Neighbour>(room.State.Creator) is not null && !room.State.Completed)
                    open.Add(room);
            }
        }
        foreach (var size in sizes.Skip(open.Count))
        {
            if (FindSomebody(player, call) is { } host)
                OpenRoom(host, Math.Clamp(BestFor(player, rules) + size, 0, rules.Monsters.Count - 1), call);
        }
    }

    public static RaidRoom OpenRoom(Player host, int category, Call call)
    {
        var room = RaidHandler.Open(RaidRules.NameOf(category), host, call);
        if (call.Chance.Next(2) == 0 && FindSomebody(host, call) is { } guest)
        {
            room.Seat(guest, call);
            room.State.UsersReady![guest.Uid] = true;
        }
        call.World.Store(room.State.RaidID, room);
        return room;
    }

    public static void Close(RaidRoom room, Call call)
    {
        foreach (var uid in room.State.UserMobs!.Keys)
        {
            RaidFight.Take(room, uid, call);
            room.Free(uid, call.World);
        }
        room.Close(call.World);
    }

    /// <summary>The largest that three of the player's strength can calm.</summary>
    public static int BestFor(Player player, RaidRules rules) => Math.Max(0, rules.BossHp.FindLastIndex(x => x <= 3 * RaidRoom.PowerOf(player)));

    /// <summary>About as strong as the player, and in no other room.</summary>
    /// <param name="wanted">With less the large thing would win; whoever has it comes first.</param>
    /// <param name="without">Who is not to come.</param>
    public static Player? FindSomebody(Player player, Call call, long wanted = 0, IReadOnlySet<string>? without = null)
    {
        var list = Standings.In(player.ProfileSeen.Shard, Standing.Neighbours);
        var power = call.World.ValueIn(Standings.In(player.ProfileSeen.Shard, Standing.TotalPower), player.Uid) ?? 0;
        Player[] near = [.. call.FindPlayers(call.World.AtLeast(list, power, wanted > 0 ? StrongerAsked : Near).Concat(call.World.Below(list, power, Near)).Select(static x => x.Member))
            .Where(x => x.Uid != player.Uid && without?.Contains(x.Uid) != true && RaidRoom.Of(x.Uid, call.World) is null)];
        if (wanted > 0 && near.Length > 0)
        {
            var powers = near.ToDictionary(static x => x, RaidRoom.PowerOf);
            var least = Math.Min(wanted, powers.Values.Max());
            near = [.. near.Where(x => powers[x] >= least)];
        }
        return near.Length == 0 ? null : near[call.Chance.Next(near.Length)];
    }

    public static void Invite(string uid, RaidRoom room, Call call)
    {
        Blocks.RequireOther(uid, call);
        Blocks.RequireOpenDoor(uid, call);
        if (room.IsFull)
            throw new Refusal(APIExceptionConstants.RAID_FULL);
        Keep(room, call);
        if (call.World.Find<Neighbour>(uid) is not null)
        {
            room.Invited.Add(uid);
            call.World.Store(room.State.RaidID, room);
            call.World.Plan<RaidVisit>(room.State.RaidID, call.Now + 3);
            return;
        }
        if (call.PlayerOf(uid).Used(RaidFight.Wins, Period.Day) >= RaidRules.Of(call.Content).WinsPerDay)
            throw new Refusal(APIExceptionConstants.RAID_INVITE_MAX_WINS);
        Send(room, call.Player, uid, call);
    }

    public static void Send(RaidRoom room, Player sender, string uid, Call call) => call.Tell([uid], new()
    {
        RaidInvite = new() { Name = room.State.RaidName, ID = room.State.RaidID, Sender = sender.Profile.CustomName ?? "", Password = room.Password ?? "", FreeSeats = Constants.RAID_SEATS - room.State.UserMobs!.Count },
    });

    /// <summary>Friends and house mates on the same shard. Games answer a ping at once; neighbours are always awake for this, and let them go first.</summary>
    public static List<string> FindGuests(Call call)
    {
        if (RaidRoom.Of(call.Player.Uid, call.World) is { State.Completed: false } room)
            Keep(room, call);
        var known = KnownTo(call.Player, call);
        foreach (var uid in known.Where(x => call.World.Find<Neighbour>(x) is null))
            call.Tell([uid], new() { Ping = call.Player.Uid });
        call.World.Plan<RaidAnswers>(call.Player.Uid, call.Now + 1);
        return [.. known];
    }

    /// <summary>Who could come along, and isn't in a room already.</summary>
    public static string[] KnownTo(Player player, Call call) =>
        [.. player.Friendships.Friends.Select(static x => x.Uid!).Concat(player.House?.Members!.Keys ?? Enumerable.Empty<string>()).Distinct()
            .Where(x => x != player.Uid && call.FindPlayer(x)?.Profile.Shard == player.ProfileSeen.Shard && RaidRoom.Of(x, call.World) is null && !Blocks.Of(x, call.World).Contains(player.Uid))];

    private static void Keep(RaidRoom room, Call call)
    {
        room.KeptUntil = call.Now + SecondsKept;
        call.World.Store(room.State.RaidID, room);
    }

    /// <summary>Neighbours don't log in. Whoever answers or comes along was surely here.</summary>
    public static void BeSeen(Player player, Call call)
    {
        if (player.Profile.LastLogin > call.Now - SecondsUnseen || call.World.Find<Neighbour>(player.Uid) is null)
            return;
        player.Profile.LastLogin = call.Now;
        player.Save();
    }
}

/// <summary>Something happens in a room where a player waits: somebody comes, gets ready, or begins.</summary>
internal sealed class RaidVisit : Job
{
    private const int SecondsAlone = 20;
    private const double LeastHit = 0.9;

    public override void Run(Call call, string subject, long due)
    {
        if (RaidRoom.Find(subject, call.World) is not { State.Completed: false } room || room.IsOver(call.Now))
            return;
        var state = room.State;
        var neighbours = state.UserMobs!.Keys.Where(x => call.World.Find<Neighbour>(x) is not null).ToArray();
        if (neighbours.Length == state.UserMobs.Count)
            return;
        if (neighbours.FirstOrDefault(x => !state.UsersReady!.GetValueOrDefault(x)) is { } late)
        {
            state.UsersReady![late] = true;
            room.Tell(call.World);
        }
        else if (!room.IsFull && FindGuest(room, call) is { } guest)
        {
            room.Seat(guest, call);
            room.Invited.Remove(guest.Uid);
            room.Tell(call.World);
        }
        else if (neighbours.Contains(state.Creator) && state.UsersReady!.Values.All(static x => x) && (room.IsFull || !CommonUtils.IsWaiting(room.Changed + SecondsAlone, call.Now, SecondsAlone)))
        {
            RaidFight.Decide(room, call);
            room.Tell(call.World);
            call.World.Plan<RaidEnd>(subject, call.Now + 600);
            return;
        }
        call.World.Plan<RaidVisit>(subject, call.Now + call.Chance.Next(3, 7));
    }

    /// <summary>Whoever was asked comes first. Through a locked door comes nobody else.</summary>
    private static Player? FindGuest(RaidRoom room, Call call)
    {
        if (room.Invited.FirstOrDefault(x => RaidRoom.Of(x, call.World) is null) is { } invited)
            return call.FindPlayer(invited);
        if (call.Now < room.KeptUntil)
            return null;
        var host = room.State.UserMobs!.Keys.First(x => call.World.Find<Neighbour>(x) is null);
        // Everybody may have a bad evening.
        var rules = RaidRules.Of(call.Content);
        var missing = rules.BossHp[rules.CategoryOf(room.State.RaidName)] / LeastHit - call.FindPlayers(room.State.UserMobs.Keys).Sum(RaidRoom.PowerOf);
        var wanted = (long)(missing / (Constants.RAID_SEATS - room.State.UserMobs.Count));
        return room.Password is null && call.FindPlayer(host) is { } player && RaidNeighbours.FindSomebody(player, call, wanted, room.SentHome) is { } guest && RaidRoom.PowerOf(guest) >= room.State.MinPower ? guest : null;
    }
}

/// <summary>Neighbours say that they are awake.</summary>
internal sealed class RaidAnswers : Job
{
    public override void Run(Call call, string subject, long due)
    {
        if (call.FindPlayer(subject) is not { } player)
            return;
        foreach (var uid in RaidNeighbours.KnownTo(player, call).Where(x => call.World.Find<Neighbour>(x) is not null))
        {
            RaidNeighbours.BeSeen(call.PlayerOf(uid), call);
            call.Tell([subject], new() { AckFrom = uid });
        }
    }
}

/// <summary>What is large goes back to sleep, and so does everybody who still sits in a room. A fight that was fought is theirs to see.</summary>
internal sealed class RaidHourEnds : Job
{
    public override void Run(Call call, string subject, long due)
    {
        if (RaidRoom.Find(subject, call.World) is { State.Completed: false } room)
            room.End(call.World);
    }
}

/// <summary>Whoever lost the line before the end still gets the prize.</summary>
internal sealed class RaidEnd : Job
{
    public override void Run(Call call, string subject, long due)
    {
        if (RaidRoom.Find(subject, call.World) is { } room)
            RaidNeighbours.Close(room, call);
    }
}

/// <summary>In each hour of raids somebody asks those who play to come along.</summary>
internal sealed class RaidCall : Job
{
    private const long SecondsOfInterest = 2 * Constants.SECONDS_IN_DAY;

    /// <summary>More than there are neighbours who could ask.</summary>
    private const int MostAsked = 200;

    public static void Plan(int shard, Call call)
    {
        if (!call.World.IsPlanned<RaidCall>($"{shard}"))
            call.World.Plan<RaidCall>($"{shard}", call.Now + (long)RaidHours.UntilNext(call.Content.SecondOn(shard, call.Now)) + call.Chance.Next(60, 900));
    }

    public override void Run(Call call, string subject, long due)
    {
        var shard = int.Parse(subject, System.Globalization.CultureInfo.InvariantCulture);
        Plan(shard, call);
        if (!RaidHours.IsOpen(call.Content.SecondOn(shard, call.Now)))
            return;
        var rules = RaidRules.Of(call.Content);
        var players = call.World.Survey(Standings.In(shard, Standing.Players)).ToArray();
        call.Chance.Shuffle(players);
        foreach (var player in call.FindPlayers(players.Take(MostAsked).Select(static x => x.Member)))
        {
            if (player.Profile.LastLogin < call.Now - SecondsOfInterest || player.Used(RaidFight.Wins, Period.Day) >= rules.WinsPerDay || RaidRoom.Of(player.Uid, call.World) is not null)
                continue;
            if (RaidNeighbours.FindSomebody(player, call) is { } host)
                RaidNeighbours.Send(RaidNeighbours.OpenRoom(host, RaidNeighbours.BestFor(player, rules), call), host, player.Uid, call);
        }
    }
}
