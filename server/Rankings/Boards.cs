using System.Collections.Concurrent;
using System.Diagnostics;
using Duskmere;

namespace Nightlore.Server;

/// <summary>Where hundreds have a place, a board is put together once a second for all who look at it.</summary>
internal sealed class Boards
{
    private const int Many = 200;

    private static readonly TimeSpan second = TimeSpan.FromSeconds(1);

    private readonly ConcurrentDictionary<string, Board> boards = [];

    public sealed record Board(BoardRows Rows, List<GuildLeaderboardEntry> Houses)
    {
        public long Made { get; } = Stopwatch.GetTimestamp();

        /// <summary>Whoever has just moved sees it at once.</summary>
        public bool Shows(UserLeaderboardEntry? mine) =>
            mine is null || (Rows.Find(x => x.Uid == mine.Uid) is { } row ? row.Score == mine.Score : mine.InternalRankIndex > Rows.Count);
    }

    /// <param name="mine">The row of the one who looks, if there is one in the list.</param>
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

/// <summary>Hundreds of them take longer to write than all else in an answer, so that is done once for all who get the same.</summary>
internal sealed class BoardRows(IEnumerable<UserLeaderboardEntry> rows) : List<UserLeaderboardEntry>(rows)
{
    private static readonly byte[] comma = TextCompression.CompressText(",");

    private byte[]? written;

    /// <summary>The beginning of an answer, up to the comma, compressed by itself: what follows is simply added.</summary>
    public byte[] Write(List<GuildLeaderboardEntry>? houses) =>
        written ??= [.. CommonUtils.SerializeBinary(new LeaderboardResponse { UserRows = this, GuildRows = houses, Incidentals = null! }, ..^1), .. comma];
}
