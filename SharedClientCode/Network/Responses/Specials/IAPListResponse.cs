namespace Duskmere;

public sealed class IAPListResponse : GameResponse
{
    public List<IAPTrackItemClient>? TrackItems { get; set; }
}
