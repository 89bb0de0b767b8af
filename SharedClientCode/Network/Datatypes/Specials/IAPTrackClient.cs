namespace Duskmere;

/// <summary>Rewards that the player's rank unlocks one after the other.</summary>
public sealed class IAPTrackClient
{
    public string? Name { get; set; }
    public List<IAPTrackItemClient>? TrackItems { get; set; }
    public bool HasClaim { get; set; }
}
