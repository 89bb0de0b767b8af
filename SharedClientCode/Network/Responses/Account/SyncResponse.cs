namespace Duskmere;

/// <summary>What the red dots show.</summary>
public sealed class SyncResponse : GameResponse
{
    public int PendingFriends { get; set; }
    public int BannerChests { get; set; }
    public bool GuildLogin { get; set; }
    public int RaidAttempts { get; set; }
    public int CatGifts { get; set; }
    public bool CanSendGift { get; set; }

    /// <summary>The house's gift of today waits for the player.</summary>
    public bool HouseGift { get; set; }
    public int CatsToSpot { get; set; }
    public int FreeVIPDeals { get; set; }
    public List<string>? SpecialClaims { get; set; }
    public bool GuildApplicants { get; set; }
    public bool GuildWarFightPhase { get; set; }
    public bool ClusterWarFightPhase { get; set; }
}
