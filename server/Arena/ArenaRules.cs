namespace Nightlore.Server;

/// <summary>Scores and prizes of the arena, from "Server/Arena.json".</summary>
public sealed class ArenaRules
{
    /// <summary>The score of new players.</summary>
    public int FirstScore { get; set; }

    /// <summary>The most points for one fight. A win over an equal brings half of them, and the loser loses as many.</summary>
    public int MostPerFight { get; set; }

    /// <summary>The difference in score at which a win against the weaker player brings a tenth of what a defeat costs.</summary>
    public int Lead { get; set; }

    /// <summary>Each night, the neighbours' scores move by this share towards what their strength deserves, as if they had fought among themselves.</summary>
    public double DriftPerDay { get; set; }

    /// <summary>Additional score for ten times the median strength.</summary>
    public int ScoreForTenfoldStrength { get; set; }

    public int Opponents { get; set; }

    /// <summary>Backgrounds of the fights.</summary>
    public List<string> Places { get; set; } = [];

    /// <summary>Packages for the attacker.</summary>
    public string Win { get; set; } = "";
    public string Loss { get; set; } = "";

    /// <summary>Nightly prizes, with the rank that each requires. The first one that fits is paid.</summary>
    public List<Handout> Handouts { get; set; } = [];

    public int MostAttacksPerDay { get; set; }

    /// <summary>Rules of the arena between shards, as far as they differ.</summary>
    public BetweenShards Between { get; set; } = new();

    /// <summary>The points that the winner gains and the loser loses.</summary>
    public int Stake(long winner, long loser) => Math.Max(1, (int)Math.Round(MostPerFight / (1 + Math.Pow(10, (winner - loser) / (double)Lead))));

    /// <param name="strength">Divided by the median.</param>
    public long ScoreFor(double strength) => ScoreFor(strength, FirstScore, ScoreForTenfoldStrength);

    /// <summary>Below half the median, points shrink more slowly. So those who stay behind differ in points, too.</summary>
    private static long ScoreFor(double strength, int usual, int tenfold)
    {
        const double Low = 0.5, TenfoldsToNothing = 2;
        var score = usual + tenfold * Math.Log10(Math.Max(strength, Low));
        return (long)(strength < Low ? score * Math.Max(0, 1 - Math.Log10(Low / strength) / TenfoldsToNothing) : score);
    }

    public Handout HandoutFor(int rank) => Handouts.First(x => rank <= x.Rank);

    public sealed record Handout(int Rank, string Package);

    public sealed record BetweenShards
    {
        public int FirstScore { get; init; }

        /// <summary>The score that neighbours of median strength get.</summary>
        public int UsualScore { get; init; }
        public int ScoreForTenfoldStrength { get; init; }

        /// <param name="strength">Divided by the median.</param>
        public long ScoreFor(double strength) => Math.Max(1, ArenaRules.ScoreFor(strength, UsualScore, ScoreForTenfoldStrength));
    }
}
