using Duskmere;

namespace Nightlore.Server;

/// <summary>Returns rankings of the shard, or of the whole cluster for the Grand Arena, with the player's own row.</summary>
internal sealed class LeaderboardHandler : RequestHandler<LeaderboardRequest, LeaderboardResponse>
{
    public override LeaderboardResponse Answer(LeaderboardRequest request, Call call) => request switch
    {
        { GuildLeaderboard: { } board } => AnswerHouses(ListOf(board), call),
        { UserLeaderboard: UserLeaderboard.MobPower } when !Standings.IsRanked(request.Mob, call.Content) => throw new Refusal(APIExceptionConstants.NOT_FOUND),
        { UserLeaderboard: UserLeaderboard.MobPower, Mob: { } character } =>
            AnswerPlayers(Standings.In(call.Player.ProfileSeen.Shard, Standing.Character, character), call, character: character),
        { UserLeaderboard: UserLeaderboard.Event, StoryTable: true } => AnswerPlayers(EventRanking.UpToDate(call), call),
        { UserLeaderboard: UserLeaderboard.ClusterArena } =>
            AnswerPlayers(Standings.Between(call.Content.ClusterOf(call.Player.ProfileSeen.Shard) ?? throw new Refusal(APIExceptionConstants.NOT_FOUND)), call),
        { UserLeaderboard: UserLeaderboard.Arena } =>
            AnswerPlayers(Arena.ListOf(call.Player), call, Ladder.OfShard(call.Player, call).ScoreOf(call.Player, call)),
        { UserLeaderboard: { } board } => AnswerPlayers(Standings.In(call.Player.ProfileSeen.Shard, ListOf(board)), call),
        _ => throw new Refusal(APIExceptionConstants.NOT_FOUND),
    };

    public override byte[] Write(LeaderboardResponse response)
    {
        if (response.UserRows is not BoardRows { Count: > 0 } rows)
            return base.Write(response);
        var beginning = rows.Write(response.GuildRows);
        (response.UserRows, response.GuildRows) = (null, null);
        return [.. beginning, .. CommonUtils.SerializeBinary(response, 1..)];
    }

    /// <param name="begins">The value of players who aren't on the list yet.</param>
    /// <param name="character">The character whose list it is.</param>
    private static LeaderboardResponse AnswerPlayers(string list, Call call, long? begins = null, string? character = null)
    {
        var uid = call.Player.Uid;
        var listed = call.World.ValueIn(list, uid);
        var mine = (listed ?? begins) is { } score ? Rows.Of(new(uid, score, character), call.World.RankWith(list, uid, score), call) : null;
        var board = call.Content.Once(static _ => new RankingCache()).Of(list, listed is null ? null : mine, () =>
        {
            var rows = new BoardRows(call.World.Top(list, Constants.RANKED_PLAYERS).Select((x, i) => Rows.Of(x with { Note = character ?? x.Note }, i, call))
                .OfType<UserLeaderboardEntry>());
            return new(rows, Rows.HousesOf(rows, call));
        });
        return new() { UserRows = board.Rows, GuildRows = board.Houses, MyUserRow = mine };
    }

    private static LeaderboardResponse AnswerHouses(Standing standing, Call call)
    {
        var list = Standings.In(call.Player.ProfileSeen.Shard, standing);
        var own = call.Player.ProfileSeen.Gid;
        return new()
        {
            GuildRows = [.. call.World.Top(list, Constants.RANKED_GUILDS).Select((x, i) => Rows.OfHouse(x.Member, x.Value, i, call))
                .OfType<GuildLeaderboardEntry>()],
            MyGuildRow = own is not null && call.World.RankIn(list, own) is { } rank ? Rows.OfHouse(own, call.World.ValueIn(list, own) ?? 0, rank, call) : null,
        };
    }

    private static Standing ListOf(UserLeaderboard board) => board switch
    {
        UserLeaderboard.Event => Standing.TowerFloor,
        UserLeaderboard.Platoons => Standing.Team,
        UserLeaderboard.TotalPower => Standing.TotalPower,
        UserLeaderboard.Rank => Standing.Exp,
        _ => throw new Refusal(APIExceptionConstants.NOT_FOUND),
    };

    private static Standing ListOf(GuildLeaderboard board) => board switch
    {
        GuildLeaderboard.GuildLevel => Standing.HouseExp,
        GuildLeaderboard.GuildTotalPower => Standing.HousePower,
        GuildLeaderboard.GuildFame => Standing.HouseFame,
        GuildLeaderboard.GuildFameMidnight => Standing.HouseFameYesterday,
        _ => throw new Refusal(APIExceptionConstants.NOT_FOUND),
    };
}
