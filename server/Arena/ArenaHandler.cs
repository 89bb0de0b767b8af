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
            Challenge(uid, ladder, player, response, call);
        if (request.Replays)
            response.Replays = KeptReplays.Of(player.Uid, ReplayType.Arena, call.World);
        if (request.GetTargets)
            Offer(ladder, player, response, call);
        else if (request.GetScore)
            response.Odds = Arena.OddsAgainst(ladder, Arena.OfferedBefore(ladder, player, call), player, call);

        var score = ladder.ScoreOf(player, call);
        response.MyScore = (ulong)score;
        response.MyRank = call.World.RankWith(ladder.List, player.Uid, score);
        response.HasFought = call.World.ValueIn(ladder.List, player.Uid) is not null;
        response.ArenaCurrency = player.Refills.Progress[RefillableCurrency.Arena];
        response.NextHandout = call.NextDay;
        response.CurrentHandoutReward = call.Content.Payout(call.Content.Arena.HandoutFor(response.MyRank).Package);
        return response;
    }

    private static void Challenge(string uid, Ladder ladder, Player player, ArenaResponse response, Call call)
    {
        if (!ladder.StateOf(player, call).Offered.Contains(uid) || call.FindPlayer(uid) is not { } opponent)
            throw new Refusal(APIExceptionConstants.NOT_FOUND);
        response.Replay = Arena.Challenge(ladder, player, opponent, call);
        response.FightReward = call.Content.Payout(response.Replay?.Winner == player.Uid ? call.Content.Arena.Win : call.Content.Arena.Loss);
        player.Receive(response.FightReward);
    }

    private static void Offer(Ladder ladder, Player player, ArenaResponse response, Call call)
    {
        var opponents = Arena.FindOpponents(ladder, player, call);
        response.UserRows = [.. opponents.Select((x, i) => Rows.Of(x, i, call)).OfType<UserLeaderboardEntry>()];
        response.GuildRows = Rows.HousesOf(response.UserRows, call);
        response.Odds = Arena.OddsAgainst(ladder, opponents, player, call);
        var state = ladder.StateOf(player, call);
        state.Offered = [.. response.UserRows.Select(x => x.Uid)];
        ladder.Store(player, state, call);
    }
}
