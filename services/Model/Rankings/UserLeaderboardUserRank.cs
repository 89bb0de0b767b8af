namespace Nightlore;

/// <summary>The player's own place in a ranking, as text and number, and how many places up since it was last seen.</summary>
public readonly record struct UserLeaderboardUserRank(string rank, int rankValue, int delta)
{
    public static implicit operator (string Rank, int RankValue, int Delta)(UserLeaderboardUserRank own) => (own.rank, own.rankValue, own.delta);

    public static implicit operator UserLeaderboardUserRank((string Rank, int RankValue, int Delta) own) => new(own.Rank, own.RankValue, own.Delta);
}
