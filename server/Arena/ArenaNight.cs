using System.Globalization;
using Duskmere;

namespace Nightlore.Server;

/// <summary>At the end of a shard's day: players get a letter with the prize for their rank, and neighbours find their place.</summary>
internal sealed class ArenaNight : Job
{
    /// <summary>More are not made up for, whether nobody played or a clock was ahead.</summary>
    private const int MostNights = 7;

    public override void Run(Call call, string subject, long due)
    {
        var shard = int.Parse(subject, CultureInfo.InvariantCulture);
        var nights = CountNights(subject, call.Content.DayOn(shard, due), call.Content.DayOn(shard, call.Now), call);
        var ladder = call.World.Top(Standings.In(shard, Standing.Arena), int.MaxValue);
        var players = ladder.Select((x, i) => (Rank: i + 1, x.Member)).Where(x => call.World.Find<Neighbour>(x.Member) is null).ToArray();
        foreach (var (rank, uid) in nights > 0 ? players : [])
        {
            var payout = new PackagePayout();
            payout.AddPayout(call.Content.Payout(call.Content.Arena.HandoutFor(rank).Package), (int)nights);
            Mail.Send(call, uid, "ArenaNight", payout, $"{rank}");
        }
        Notice.TellOfNight(call, ladder);
        Drift(shard, ladder, nights, call);
        // In the course of the day somebody drops in; after days without a server, at once.
        foreach (var (_, uid) in players)
            call.World.Plan<ArenaVisit>(uid, due + call.Chance.Next((int)Constants.SECONDS_IN_DAY));
        call.World.Plan<ArenaNight>(subject, call.Content.NextDayOn(shard, call.Now));
    }

    /// <summary>Each night counts once, also when the clock is set back and it comes again.</summary>
    private static long CountNights(string shard, long first, long last, Call call)
    {
        var counted = call.World.Get<Tally>(nameof(ArenaNight), shard);
        var nights = 0;
        for (var night = Math.Max(first, last - MostNights + 1); night <= last; night++)
        {
            if (counted.Days.ContainsKey(night))
                continue;
            counted.Add(1, night);
            nights++;
        }
        call.World.Store(nameof(ArenaNight), counted, shard);
        return nights;
    }

    private static void Drift(int shard, List<Place> ladder, long nights, Call call)
    {
        var rules = call.Content.Arena;
        var powers = call.World.Top(Standings.In(shard, Standing.Neighbours), int.MaxValue).ToDictionary(x => x.Member, x => Math.Max(1, x.Value));
        if (powers.Count == 0)
            return;
        var average = powers.Values.Average();
        var share = 1 - Math.Pow(1 - rules.DriftPerDay, nights);
        foreach (var place in ladder.Where(x => powers.ContainsKey(x.Member)))
        {
            var earned = rules.ScoreFor(powers[place.Member] / average) + call.Chance.Next(-rules.MostPerFight, rules.MostPerFight + 1);
            call.World.Enter(Standings.In(shard, Standing.Arena), place.Member, Math.Max(0, (long)(place.Value + share * (earned - place.Value))));
        }
    }
}

/// <summary>Neighbours of about the same score attack a player who has been there lately. However long it was, nobody finds more than a handful of fights.</summary>
internal sealed class ArenaVisit : Job
{
    private const long SecondsOfInterest = 14 * Constants.SECONDS_IN_DAY;

    public override void Run(Call call, string subject, long due)
    {
        if (call.FindPlayer(subject) is not { } player || player.Profile.LastLogin < call.Now - SecondsOfInterest)
            return;
        var ladder = Ladder.OfShard(player, call);
        foreach (var opponent in Arena.FindOpponents(ladder, player, call).Take(call.Chance.Next(call.Content.Arena.MostAttacksPerDay + 1)))
        {
            if (call.World.Find<Neighbour>(opponent.Member) is not null)
                Arena.Challenge(ladder, call.PlayerOf(opponent.Member), player, call);
        }
    }
}
