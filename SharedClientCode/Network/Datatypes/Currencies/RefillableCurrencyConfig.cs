/*
 * Sets how a currency refills: on a new day, over time or for stones.
 */
namespace Duskmere;

public sealed class RefillableCurrencyConfig
{
    public bool RefillOnNewDay { get; set; }
    public int SecondsPerRegen { get; set; }
    public int ProgressPerStoneRefill { get; set; }
}
