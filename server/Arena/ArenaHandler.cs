using Duskmere;

namespace Nightlore.Server;

internal sealed class ArenaHandler : RequestHandler<ArenaRequest, ArenaResponse>
{
    public override ArenaResponse Answer(ArenaRequest request, Call call)
    {
        var player = call.Player;
        var ladder = Ladder.OfShard(player, call);
        var response = new ArenaResponse();
        if (request.RefillArenaChallenges != 0)
            ladder.Refill(request.RefillArenaChallenges, player, call);
        if (request.Challenge is { } uid)
            (response.Replay, response.FightReward) = Arena.ChallengeOffered(ladder, player, uid, call);
        if (request.Replays)
            response.Replays = KeptReplays.Of(player.Uid, ReplayType.Arena, call.World);
        if (request.GetTargets)
            (response.UserRows, response.GuildRows) = Arena.Offer(ladder, player, static (_, place) => place, call);

        var score = ladder.ScoreOf(player, call);
        response.MyScore = (ulong)score;
        response.MyRank = call.World.RankWith(ladder.List, player.Uid, score);
        response.HasFought = call.World.ValueIn(ladder.List, player.Uid) is not null;
        response.ArenaCurrency = player.Refills.Progress[RefillableCurrency.Arena];
        response.NextHandout = call.NextDay;
        response.CurrentHandoutReward = call.Content.Payout(call.Content.Arena.HandoutFor(response.MyRank).Package);
        return response;
    }
}
