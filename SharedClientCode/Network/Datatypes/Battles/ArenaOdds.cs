namespace Duskmere;

/// <summary>What awaits whoever challenges somebody.</summary>
public sealed class ArenaOdds
{
    /// <summary>The names of those who would fight first.</summary>
    public List<string> Lineup { get; set; } = [];

    /// <summary>So many wait behind them.</summary>
    public int Waiting { get; set; }

    /// <summary>How strong the player's team is, and how strong theirs: the greater number mostly wins.</summary>
    public long Own { get; set; }
    public long Theirs { get; set; }

    /// <summary>The points that a win brings.</summary>
    public int Stake { get; set; }

    /// <summary>The points that a defeat costs.</summary>
    public int Risk { get; set; }

    /// <summary>The part of fights on trial that the player won.</summary>
    public float Chance { get; set; }
}
