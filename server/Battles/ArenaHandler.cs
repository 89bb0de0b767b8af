using Duskmere;

namespace Nightlore.Server;

internal sealed class ArenaHandler : RequestHandler<ArenaRequest, ArenaResponse>
{
    private const int MostRefillsAtOnce = 10_000;

    public override ArenaResponse Answer(ArenaRequest request, Call call)
    {
        var player = call.Player;
        var response = new ArenaResponse();
        if (request.RefillArenaChallenges != 0)
            Refill(request.RefillArenaChallenges, player, call);
        if (request.Challenge is { } uid)
            Challenge(uid, player, response, call);
        if (request.Replays)
            response.Replays = KeptReplays.Of(player.Uid, ReplayType.Arena, call.World);
        if (request.GetTargets)
            Offer(player, response, call);
        else if (request.GetScore)
            response.Odds = Arena.OddsAgainst(Arena.OfferedBefore(player, call), player, call);

        var rank = call.World.RankIn(Arena.ListOf(player), player.Uid);
        response.MyRank = rank ?? 0;
        response.MyScore = (ulong)Arena.ScoreOf(player, call);
        response.ArenaCurrency = player.Refills.Progress[RefillableCurrency.Arena];
        response.NextHandout = call.NextDay;
        response.CurrentHandoutReward = rank is null ? null : call.Content.Payout(call.Content.Arena.HandoutFor(rank.Value).Package);
        return response;
    }

    private static void Challenge(string uid, Player player, ArenaResponse response, Call call)
    {
        if (!call.World.Get<ArenaState>(player.Uid).Offered.Contains(uid) || call.FindPlayer(uid) is not { } opponent)
            throw new Refusal(APIExceptionConstants.NOT_FOUND);
        response.Replay = Arena.Challenge(player, opponent, call);
        response.FightReward = call.Content.Payout(response.Replay?.Winner == player.Uid ? call.Content.Arena.Win : call.Content.Arena.Loss);
        player.Receive(response.FightReward);
    }

    private static void Offer(Player player, ArenaResponse response, Call call)
    {
        var opponents = Arena.FindOpponents(player, call);
        response.UserRows = [.. opponents.Select((x, i) => Rows.Of(x, i, call)).OfType<UserLeaderboardEntry>()];
        response.GuildRows = Rows.HousesOf(response.UserRows, call);
        response.Odds = Arena.OddsAgainst(opponents, player, call);
        var state = call.World.Get<ArenaState>(player.Uid);
        state.Offered = [.. response.UserRows.Select(x => x.Uid)];
        call.World.Store(player.Uid, state);
    }

    private static void Refill(int times, Player player, Call call)
    {
        if (times is < 1 or > MostRefillsAtOnce)
            throw new Refusal(APIExceptionConstants.INVALID_NUMBER);
        var refills = player.Refills;
        var progress = refills.Progress[RefillableCurrency.Arena];
        var before = refills.StoneRefillsToday.GetValueOrDefault(RefillableCurrency.Arena);
        player.Pay(new() { Currency = new() { [Constants.TOTAL_STONES] = Tables.ArenaRefillStonesCost(times, before) } });
        progress.Amount += times * progress.ProgressPerStoneRefill;
        refills.StoneRefillsToday[RefillableCurrency.Arena] = before + times;
        call.World.Store(player.Uid, refills);
    }
}
