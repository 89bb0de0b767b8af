namespace Nightlore.Server;

/// <summary>How the arena counts and pays: "Server/Arena.json".</summary>
public sealed class ArenaRules
{
    /// <summary>What everybody begins with.</summary>
    public int FirstScore { get; set; }

    /// <summary>A win over an equal brings half of it, over a much stronger one almost all. The loser gives as much.</summary>
    public int MostPerFight { get; set; }

    /// <summary>Against somebody with so much less, a win brings a tenth of what a defeat costs.</summary>
    public int Lead { get; set; }

    /// <summary>Neighbours fight among themselves unseen: each night they come nearer, by this share, to the score that their strength would earn.</summary>
    public double DriftPerDay { get; set; }

    /// <summary>Score for ten times the usual strength.</summary>
    public int ScoreForTenfoldStrength { get; set; }

    public int Opponents { get; set; }

    /// <summary>The backdrops before which they fight.</summary>
    public List<string> Places { get; set; } = [];

    /// <summary>Packages for whoever attacked.</summary>
    public string Win { get; set; } = "";
    public string Loss { get; set; } = "";

    /// <summary>What each night brings, by the rank that it takes; the first that fits.</summary>
    public List<Handout> Handouts { get; set; } = [];

    public int MostAttacksPerDay { get; set; }

    /// <summary>The arena between shards; what doesn't stand there is as here.</summary>
    public BetweenShards Between { get; set; } = new();

    /// <summary>What the winner gains and the loser gives.</summary>
    public int Stake(long winner, long loser) => Math.Max(1, (int)Math.Round(MostPerFight / (1 + Math.Pow(10, (winner - loser) / (double)Lead))));

    /// <param name="strength">In proportion to what is usual.</param>
    public long ScoreFor(double strength) => Math.Max(0, (long)(FirstScore + ScoreForTenfoldStrength * Math.Log10(strength)));

    public Handout HandoutFor(int rank) => Handouts.First(x => rank <= x.Rank);

    public sealed record Handout(int Rank, string Package);

    public sealed record BetweenShards
    {
        public int FirstScore { get; init; }

        /// <summary>Where neighbours of usual strength come to rest.</summary>
        public int UsualScore { get; init; }
        public int ScoreForTenfoldStrength { get; init; }

        /// <param name="strength">In proportion to what is usual.</param>
        public long ScoreFor(double strength) => Math.Max(1, (long)(UsualScore + ScoreForTenfoldStrength * Math.Log10(strength)));
    }
}
