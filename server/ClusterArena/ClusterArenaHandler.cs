using Duskmere;

namespace Nightlore.Server;

/// <summary>The arena in which players of several shards meet.</summary>
internal sealed class ClusterArenaHandler : RequestHandler<ClusterArenaRequest, ClusterArenaResponse>
{
    public override ClusterArenaResponse Answer(ClusterArenaRequest request, Call call)
    {
        var player = call.Player;
        var shard = player.ProfileSeen.Shard;
        if (call.Content.ClusterOf(shard) is not { } cluster)
            return request is { Challenge: null, GetTargets: false, RefillArenaChallenges: 0 }
                ? new() { State = ClusterArenaState.Recess }
                : throw new Refusal(APIExceptionConstants.NOT_FOUND);

        var season = ClusterSeason.At(cluster, call.Now, call.Content);
        season.Prepare(call);
        var ladder = Ladder.OfCluster(cluster, call);
        var response = new ClusterArenaResponse { HasAccess = player.Record.TowerFloor >= Constants.CLUSTER_ARENA_REQUIRED_FLOOR };
        if (!response.HasAccess && request is not { Challenge: null, GetTargets: false, RefillArenaChallenges: 0 })
            throw new Refusal(APIExceptionConstants.NOT_ALLOWED);
        // The screen stays open when the season ends meanwhile.
        if (request.Challenge is not null || request.RefillArenaChallenges != 0)
            CheckOpen(season, shard, call);
        if (request.RefillArenaChallenges != 0)
            ladder.Refill(request.RefillArenaChallenges, player, call);
        if (request.Challenge is { } uid)
            Challenge(uid, ladder, player, response, call);
        if (request.Replays)
            response.Replays = KeptReplays.Of(player.Uid, ReplayType.ClusterArena, call.World);
        if (request.GetTargets)
            (response.UserRows, response.GuildRows) = Arena.Offer(ladder, player, (x, _) => call.World.RankIn(ladder.List, x.Member) ?? 0, call);

        var rank = call.World.RankIn(ladder.List, player.Uid);
        var score = call.World.ValueIn(ladder.List, player.Uid) ?? 0;
        // A player who hasn't fought yet has a score, but no rank.
        response.MyScore = (ulong)ladder.ScoreOf(player, call);
        response.MyRow = Rows.Of(new(player.Uid, score, null), rank ?? 0, call);
        response.ArenaCurrency = player.Refills.Progress[RefillableCurrency.ClusterArena];
        response.NextHandout = ClusterSeason.NextHandout(shard, call.Now, call.Content);
        response.CurrentHandoutReward = rank is null ? null : ClusterNight.PrizeFor(rank.Value, shard, response.NextHandout, call.Content);
        response.State = season.IsOpenAt(call.Now) ? ClusterArenaState.Open : ClusterArenaState.Ranking;
        response.TimeForSeasonEnd = response.TimeForRanking = season.End;
        response.TimeForRecessEnd = response.TimeForNewSeasonStart = season.Next;
        return response;
    }

    private static void CheckOpen(ClusterSeason season, int shard, Call call)
    {
        if (!season.IsOpenAt(call.Now))
            throw new Refusal(APIExceptionConstants.CLUSTER_ARENA_SCORE_PERIOD);
        if (ClusterSeason.IsHandingOut(shard, call.Now, call.Content))
            throw new Refusal(APIExceptionConstants.CLUSTER_ARENA_HANDOUT_IN_PROGRESS);
    }

    private static void Challenge(string uid, Ladder ladder, Player player, ClusterArenaResponse response, Call call)
    {
        var before = ladder.ScoreOf(player, call);
        (response.Replay, response.FightReward) = Arena.ChallengeOffered(ladder, player, uid, call);
        // A loss is sent as an unsigned number that wraps round, and the game subtracts it in the same way.
        response.ScoreAdded = unchecked((ulong)(ladder.ScoreOf(player, call) - before));
    }
}
