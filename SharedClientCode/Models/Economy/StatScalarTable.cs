namespace Duskmere;

public static class StatScalarTable
{
    private const int HighestRank = 280;

    /// <summary>What equipment gains with its peculiarity rank: 3 % per rank, and a little more each time.</summary>
    public static readonly float[] PeculiarityRankScalar =
        [.. Enumerable.Range(0, HighestRank + 1).Select(rank => (10000 + 300 * rank + rank * (rank - 1)) / 10000f)];

    public static float PeculiarityRankScalarForRank(int rank) => PeculiarityRankScalar[rank];
}
