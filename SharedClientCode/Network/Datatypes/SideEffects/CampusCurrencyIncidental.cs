namespace Duskmere;

/// <summary>Two large numbers, each as groups of digits and the index of the highest group.</summary>
public sealed class CampusCurrencyIncidental : Incidental
{
    public float[]? Capital { get; set; }
    public float[]? Inspiration { get; set; }
    public int CapitalIndex { get; set; }
    public int InspirationIndex { get; set; }
}
