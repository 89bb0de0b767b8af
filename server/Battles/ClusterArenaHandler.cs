using Duskmere;

namespace Nightlore.Server;

/// <summary>Tells where the season between shards stands. Nobody can take part yet.</summary>
internal sealed class ClusterArenaHandler : RequestHandler<ClusterArenaRequest, ClusterArenaResponse>
{
    public override ClusterArenaResponse Answer(ClusterArenaRequest request, Call call)
    {
        if (request is not { Challenge: null, GetTargets: false, Replays: false, RefillArenaChallenges: 0 })
            throw new UnansweredException("fights between shards");
        var rules = call.Content.Arena;
        var today = call.Player.Today;
        var day = today % rules.SeasonDays;
        var (start, newSeason) = (call.NextDay - (day + 1) * Constants.SECONDS_IN_DAY, call.NextDay + (rules.SeasonDays - day - 1) * Constants.SECONDS_IN_DAY);
        var end = start + rules.OpenDays * Constants.SECONDS_IN_DAY;
        return new()
        {
            State = day < rules.OpenDays ? ClusterArenaState.Open : ClusterArenaState.Ranking,
            TimeForSeasonEnd = end,
            TimeForRanking = end,
            TimeForRecessEnd = newSeason,
            TimeForNewSeasonStart = newSeason,
            NextHandout = call.NextDay,
        };
    }
}
