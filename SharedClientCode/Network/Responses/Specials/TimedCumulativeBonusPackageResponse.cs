namespace Duskmere;

public sealed class TimedCumulativeBonusPackageResponse : GameResponse
{
    public int Spin1Cost { get; set; }
    public int Spin10Cost { get; set; }
    public int FreeSpinsUsed { get; set; }
    public int Level { get; set; }
    public PackagePayout? Payout { get; set; }
    public int ResettingLevel { get; set; }
    public PackageOdds? PackageOdds { get; set; }

    /// <summary>In ticks, not in Unix seconds.</summary>
    public long NextFridayTicks { get; set; }

    /// <summary>In ticks, not in Unix seconds.</summary>
    public long NextTuesdayTicks { get; set; }
}
