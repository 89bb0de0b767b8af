using Duskmere;

namespace Nightlore.Server;

/// <summary>Lets neighbours from other houses apply to a player's, until enough live there.</summary>
internal sealed class SeekHouse : Job
{
    private const int MinutesToSecond = 4;
    private const long SecondsToNext = 6 * 3600;

    /// <summary>While so many wait at the door, no neighbour joins them.</summary>
    private const int MostWaiting = 10;

    /// <summary>
    /// Lets somebody move out by their own wish, so that others may come. A place that a member has cleared stays free: it is kept for friends.
    /// </summary>
    public static void MoveOut(string uid, World world, long now)
    {
        var former = world.See<UserDataIncidental>(uid)?.Gid;
        Residence.Leave(uid, world);
        GoOn(former, world, now);
    }

    /// <summary>Neighbours look for the house again, if a player leads it.</summary>
    public static void GoOn(string? id, World world, long now)
    {
        if (House.Of(id, world) is { } house && house.Members!.Any(x => x.Value.Role == GuildRole.GrandMaster && !world.IsNeighbour(x.Key))
            && !world.IsPlanned<SeekHouse>(id!))
        {
            world.Plan<SeekHouse>(id!, now + SecondsToNext);
        }
    }

    public override void Run(Call call, string subject, long due)
    {
        if (call.World.Find<GuildIncidental>(subject) is not { Members: { } members } house || House.ShardOf(house, call) is not { } shard
            || members.Count >= HouseRules.Of(call.Content).MembersSought)
        {
            return;
        }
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

    /// <summary>
    /// Finds a neighbour of about the members' strength with a character nobody has here, an ordinary member of a house that is large enough.
    /// </summary>
    private static string? FindSomebody(int shard, GuildIncidental house, HouseBook book, Call call)
    {
        var members = house.Members!;
        var powers = Standings.In(shard, Standing.TotalPower);
        var power = members.Keys.Max(x => call.World.ValueIn(powers, x) ?? 0);
        var faces = Neighbours.FacesOf(members.Keys.Concat(book.Applicants.Keys), call);
        return call.World.Survey(Standings.In(shard, Standing.Neighbours))
            .Where(x => !members.ContainsKey(x.Member) && !book.Applicants.ContainsKey(x.Member)
                && call.World.Find<Neighbour>(x.Member) is not ({ CameToPlayer: true } or { StaysBehind: true }))
            .OrderBy(x => book.TurnedAway.Contains(x.Member))
            .ThenBy(x => faces.Overlaps(Neighbours.FacesOf([x.Member], call)))
            .ThenBy(x => Math.Abs(x.Value - power) + call.Chance.Next(1000))
            .Select(x => x.Member)
            .FirstOrDefault(x => call.World.Find<UserDataIncidental>(x) is { } profile && !House.IsUnwelcome(x, house, call.World)
                && (profile.Gid is null
                    || House.Of(profile.Gid, call.World)?.Members is { Count: > 5 } home && home.GetValueOrDefault(x)?.Role == GuildRole.Knight));
    }
}
