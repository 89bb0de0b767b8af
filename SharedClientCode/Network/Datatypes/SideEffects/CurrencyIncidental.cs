/*
 * Reports currencies after a call. The two event numbers aren't nullable, so unset ones read as 0.
 */
namespace Duskmere;

public sealed class CurrencyIncidental : Incidental
{
    public Dictionary<string, long>? Currencies { get; set; }
    public int EventPoints { get; set; }
    public int EventCurrency { get; set; }
    public Dictionary<RefillableCurrency, RefillableCurrencyProgress>? Refillables { get; set; }
}
