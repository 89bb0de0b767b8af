namespace Duskmere;

public sealed class RefillableCurrencyProgress
{
    public int Amount { get; set; }

    /// <summary>When the next daily reset comes, in Unix seconds; 0 or less for never.</summary>
    public long TimeUntilReset { get; set; }

    /// <summary>Seconds until the next unit.</summary>
    public long TimeUntilNextRegen { get; set; }

    /// <summary>0 when nothing regenerates.</summary>
    public long SecondsPerRegen { get; set; }

    public int FreeStoneRefills { get; set; }
    public int ProgressPerStoneRefill { get; set; }
}
