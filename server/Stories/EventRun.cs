using System.Globalization;
using Duskmere;

namespace Nightlore.Server;

/// <summary>A player's progress in this week's event.</summary>
internal sealed class EventRun
{
    /// <summary>The number of teams that fight together.</summary>
    private const int Teams = 4;

    /// <summary>The beginning of the week.</summary>
    public long Start { get; set; }

    /// <summary>The highest floor that was won.</summary>
    public long Floor { get; set; }
    public int Points { get; set; }
    public HashSet<int> Claimed { get; set; } = [];

    /// <summary>Whether the player was told how it ended.</summary>
    public bool IsTold { get; set; }

    public static EventRun Of(Player player, Call call)
    {
        var start = EventRules.StartFor(player.ProfileSeen.Shard, call.Now, call.Content);
        if (call.World.Find<EventRun>(player.Uid, KeyOf(start)) is { } run)
            return run;
        // Older versions stored only one run, which may be this week's.
        return call.World.Find<EventRun>(player.Uid) is { } former && former.Start == start ? former : new() { Start = start };
    }

    /// <summary>Last week's run; null if the player didn't take part.</summary>
    public EventRun? Former(Player player, Call call) => call.World.Find<EventRun>(player.Uid, KeyOf(Start - 7 * Constants.SECONDS_IN_DAY));

    /// <summary>Tells a player who took part last week how it ended.</summary>
    public static void TellEnd(Call call)
    {
        var uid = call.Player.Uid;
        if (Of(call.Player, call).Former(call.Player, call) is not { Points: > 0, IsTold: false } former)
            return;
        former.IsTold = true;
        call.World.Store(uid, former, KeyOf(former.Start));
        Mail.Send(call, uid, "EventOver", new(), $"{EventRanking.PlaceAtEndOf(former, call)}", former.Points.ToString("N0", CultureInfo.InvariantCulture));
    }

    /// <summary>Sends by letter what was earned in former weeks but not claimed.</summary>
    public void SendRest(Player player, Call call)
    {
        PackagePayout[] rests =
            [.. call.World.All<EventRun>(player.Uid).Values.Where(x => x.Start < Start).Select(x => x.TakeReached(call)).OfType<PackagePayout>()];
        if (rests.Length == 0)
            return;
        var all = new PackagePayout();
        foreach (var rest in rests)
            all.AddPayout(rest);
        Mail.Send(call, player.Uid, "EventRest", all);
    }

    /// <summary>Fights for one or several floors. Several are one fight, against the opponents of the last. It costs stamina, whoever wins.</summary>
    public void Challenge(int floors, EventsResponse response, Player player, Call call)
    {
        if (floors is < 0 or > Tables.EVENT_MOST_FLOORS)
            throw new Refusal(APIExceptionConstants.INVALID_NUMBER);
        if (floors == 0 && Floor == 0)
            throw new Refusal(APIExceptionConstants.NOT_ALLOWED);
        TakeStamina(Tables.EventStaminaCost(floors), player, call);
        if (floors == 0)
            Earn(Tables.EventVisitPoints(Floor));
        else
            Fight(floors, response, player, call);
        call.World.Store(player.Uid, this, KeyOf(Start));
        EventRanking.Enter(player, this, call);
    }

    /// <summary>Claims all rewards that were reached.</summary>
    public PackagePayout? Claim(Player player, Call call)
    {
        if (TakeReached(call) is not { } payout)
            return null;
        player.Receive(payout);
        return payout;
    }

    private PackagePayout? TakeReached(Call call)
    {
        var reached = (call.Content.Events.RunningFrom(Start).PointRewards ?? []).Where(x => x.Key <= Points && !Claimed.Contains(x.Key)).ToArray();
        if (reached.Length == 0)
            return null;
        var payout = new PackagePayout();
        foreach (var (points, package) in reached)
        {
            payout.AddPayout(call.Content.Payout(package));
            Claimed.Add(points);
        }
        call.World.Store(call.Player.Uid, this, KeyOf(Start));
        return payout;
    }

    private void Fight(int floors, EventsResponse response, Player player, Call call)
    {
        var rules = call.Content.Events;
        var mobs = Enumerable.Range(0, Teams).SelectMany(x => player.Lineup(PlatoonType.Main, x)).ToList();
        if (mobs.Count == 0)
            throw new Refusal(APIExceptionConstants.NO_EVENT_PLATOONS);
        var side = FightSide.Of(player, mobs, call.World) with { StatBuffs = BuffsOf(player, rules.RunningFrom(Start)) };
        var replay = call.Fight(side, rules.SideOn(Floor + floors), ReplayType.Event, rules.PlaceFrom(Start));
        (response.Replay, response.BattleWon) = (replay.Config, replay.Winner == player.Uid);

        var points = Enumerable.Range(1, floors).Sum(x => Tables.EventPoints(Floor + x));
        if (!response.BattleWon)
        {
            Earn((int)(points * rules.ShareOfLoser));
            return;
        }
        Earn(points);
        Floor += floors;
        response.Payout = new();
        response.Payout.AddPayout(call.Content.Payout(rules.Win), floors);
        player.Receive(response.Payout);
    }

    /// <summary>Each week has a record of its own, so that a clock that was once ahead deletes nothing.</summary>
    private static string KeyOf(long start) => start.ToString(CultureInfo.InvariantCulture);

    private void Earn(int points) => Points = (int)Math.Min(int.MaxValue, (long)Points + points);

    private static void TakeStamina(int cost, Player player, Call call)
    {
        var refills = player.Refills;
        var stamina = refills.Progress[RefillableCurrency.Stam];
        if (stamina.Amount < cost)
            throw new Refusal(APIExceptionConstants.CANNOT_AFFORD);
        stamina.Amount -= cost;
        call.World.Store(player.Uid, refills);
    }

    /// <summary>Bonuses of the characters that this event favours. They count for the whole team, whether they fight or not.</summary>
    private static RelationshipBuffs BuffsOf(Player player, EventFamilyClient family)
    {
        var sum = player.RelationshipBuffs;
        foreach (var (name, bonus) in (family.CharBonuses ?? []).Concat(family.PostCardBonuses ?? []))
        {
            if (bonus.BonusValues.Count == 0 || !player.Owns(name))
                continue;
            if (bonus.IsBonusFixed)
                sum.FixedBonuses![bonus.Stat] = sum.FixedBonuses.GetValueOrDefault(bonus.Stat) + (long)bonus.BonusValues[^1];
            else
                sum.PercentBonuses![bonus.Stat] = sum.PercentBonuses.GetValueOrDefault(bonus.Stat) + bonus.BonusValues[^1];
        }
        return sum;
    }
}
