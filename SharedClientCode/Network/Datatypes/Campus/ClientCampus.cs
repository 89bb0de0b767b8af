namespace Duskmere;

/// <summary>A player's campus as the server knows it.</summary>
public sealed partial class ClientCampus
{
    public float[]? Capital { get; set; }
    public float[]? Inspiration { get; set; }
    public CampusData? Campus { get; set; }
    public long LastUpdateUTX { get; set; }
    public long ConquestLevel { get; set; }
    public int CapitalIndex { get; set; }
    public int InspirationIndex { get; set; }
}
