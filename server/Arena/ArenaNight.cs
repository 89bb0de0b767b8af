using Duskmere;

namespace Nightlore.Server;

/// <summary>Runs at the end of a shard's day: it pays the prizes, moves the neighbours' scores, and counts the fame of houses.</summary>
internal sealed class ArenaNight : Job
{
    public override void Run(Call call, string subject, long due)
    {
        var shard = ShardOf(subject);
        var nights = LadderPart.CountNights(nameof(ArenaNight), shard, due, call);
        var ladder = call.World.Survey(Standings.In(shard, Standing.Arena));
        LadderPart.Plan<ArenaPrizes>(Standings.In(shard, Standing.Arena), shard, due, nights, call);
        Notice.TellOfNight(call, ladder);
        Ladder.Drift(Standings.In(shard, Standing.Arena), shard, nights.Count, isBetweenShards: false, call);
        HouseFame.EndDay(shard, nights.Count, call.World);
        call.World.Plan<ArenaNight>(subject, call.Content.NextDayOn(shard, call.Now));
    }

    public override long? PlanAnew(Call call, string subject) => call.Content.NextDayOn(ShardOf(subject), call.Now);
}

/// <summary>Gives each player the prize.</summary>
internal sealed class ArenaPrizes : Job
{
    public override void Run(Call call, string subject, long due)
    {
        foreach (var (rank, uid, part) in LadderPart.Take(subject, call.World))
        {
            if (call.World.IsNeighbour(uid) || call.FindPlayer(uid) is not { } player)
                continue;
            if (part.Nights.Count > 0)
            {
                var payout = new PackagePayout();
                payout.AddPayout(call.Content.Payout(call.Content.Arena.HandoutFor(rank).Package), part.Nights.Count);
                Mail.SendDaily(call, player, part.Due, "ArenaNight", payout, [$"{rank}"]);
            }
            // At some time of the next day; at once if no server ran for days.
            call.World.Plan<ArenaVisit>(uid, part.Due + call.Chance.Next((int)Constants.SECONDS_IN_DAY));
        }
    }
}

/// <summary>Neighbours of about the same score attack a player who logged in lately. It happens only once after a long absence.</summary>
internal sealed class ArenaVisit : Job
{
    public override void Run(Call call, string subject, long due)
    {
        if (call.FindPlayer(subject) is not { StillPlays: true } player)
            return;
        var ladder = Ladder.OfShard(player, call);
        foreach (var neighbour in Arena.FindAttackers(ladder, player, call))
            Arena.Challenge(ladder, neighbour, player, call);
    }
}
