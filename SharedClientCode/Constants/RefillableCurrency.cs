namespace Duskmere;

public enum RefillableCurrency
{
    Stam,
    Arena,
    ClusterArena,
    ConquestInvestigate,
    /// <summary>The number of currencies, not one of them.</summary>
    Last,
}
