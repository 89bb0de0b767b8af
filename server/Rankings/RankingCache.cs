using System.Collections.Concurrent;
using System.Diagnostics;
using Duskmere;

namespace Nightlore.Server;

/// <summary>Caches the rows of long rankings for a second, for all players who open them.</summary>
internal sealed class RankingCache
{
    private const int Many = 200;

    private static readonly TimeSpan second = TimeSpan.FromSeconds(1);

    private readonly ConcurrentDictionary<string, Board> boards = [];

    public sealed record Board(BoardRows Rows, List<GuildLeaderboardEntry> Houses)
    {
        public long Made { get; } = Stopwatch.GetTimestamp();

        /// <summary>A player whose own row has changed gets a new board at once.</summary>
        public bool Shows(UserLeaderboardEntry? mine) =>
            mine is null || (Rows.Find(x => x.Uid == mine.Uid) is { } row ? row.Score == mine.Score : mine.InternalRankIndex > Rows.Count);
    }

    /// <param name="mine">The player's own row, if it is in the list.</param>
    public Board Of(string list, UserLeaderboardEntry? mine, Func<Board> make)
    {
        if (boards.TryGetValue(list, out var known) && Stopwatch.GetElapsedTime(known.Made) < second && known.Shows(mine))
            return known;
        var made = make();
        if (made.Rows.Count >= Many)
            boards[list] = made;
        return made;
    }
}

/// <summary>Rows of a ranking. Serializing hundreds of them is slow, so it is done once for all players who get the same.</summary>
internal sealed class BoardRows(IEnumerable<UserLeaderboardEntry> rows) : List<UserLeaderboardEntry>(rows)
{
    private static readonly byte[] comma = TextCompression.CompressText(",");

    private byte[]? written;

    /// <summary>The beginning of an answer, up to the comma, compressed by itself: what follows is simply added.</summary>
    public byte[] Write(List<GuildLeaderboardEntry>? houses) =>
        written ??= [.. CommonUtils.SerializeBinary(new LeaderboardResponse { UserRows = this, GuildRows = houses, Incidentals = null! }, ..^1), .. comma];
}
