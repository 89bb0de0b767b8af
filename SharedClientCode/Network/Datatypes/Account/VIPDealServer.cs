namespace Duskmere;

public sealed class VIPDealServer
{
    public string Pkg { get; set; } = null!;

    /// <summary>In stones, free or paid.</summary>
    public int Cost { get; set; }

    public bool Claimed { get; set; }
}
