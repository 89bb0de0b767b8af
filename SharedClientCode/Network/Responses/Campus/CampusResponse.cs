namespace Duskmere;

public sealed class CampusResponse : GameResponse
{
    public ClientCampus? Campus { get; set; }
    public CampusTimePayout? Payout { get; set; }
    public int? FFTicketsToday { get; set; }
    public int? FFStonesToday { get; set; }
    public PackagePayout? ClaimedBuildingLevelPayout { get; set; }
    public PackagePayout? ConversationPayout { get; set; }
    public int LastLevelMilestonePayout { get; set; }
    public long? CatSecondsAccumulated { get; set; }
    public bool CatWasSpawned { get; set; }
    public PackagePayout? BuildingLevelPayout { get; set; }
    public int FreeFFTotal { get; set; }
    public int FreeFFUsed { get; set; }
}
