/*
 * Orders the time skip's spending options by price: Index decides before Amount, so (900, 1) comes
 * before (2, 2).
 */
namespace Duskmere;

/// <summary>Cheapest first.</summary>
internal sealed class SpendOptionComparer : IComparer<(float Amount, int Index, string Name)>
{
    public static readonly SpendOptionComparer Instance = new();

    public int Compare((float Amount, int Index, string Name) x, (float Amount, int Index, string Name) y) =>
        x.Index != y.Index ? x.Index.CompareTo(y.Index) : x.Amount.CompareTo(y.Amount);
}
