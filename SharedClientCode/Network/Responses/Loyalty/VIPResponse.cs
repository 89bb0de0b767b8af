namespace Duskmere;

public sealed class VIPResponse : GameResponse
{
    public PackagePayout? ChestPayout { get; set; }
    public PackagePayout? DealPayout { get; set; }
    public VIPData? VIPData { get; set; }
}
