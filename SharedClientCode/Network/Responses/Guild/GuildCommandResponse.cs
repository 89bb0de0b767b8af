namespace Duskmere;

public sealed class GuildCommandResponse : GameResponse
{
    public HashSet<string>? Applications { get; set; }
    public List<GuildCatClient>? Cats { get; set; }
    public List<GuildFishClient>? Fish { get; set; }
    public string? GID { get; set; }
    public string? FishCaught { get; set; }
    public List<CatGiftClient>? GuildGifts { get; set; }
    public PackagePayout? PayoutGiven { get; set; }

    /// <summary>In seconds.</summary>
    public long TimeUntilNextLogin { get; set; }

    public bool DidLogin { get; set; }
    public int FishCaughtToday { get; set; }
    public List<GuildIncidental>? SearchResults { get; set; }
    public bool GuildApproveFailed { get; set; }
    public GuildRole? OverthrowRole { get; set; }
    public long CatArrivalUTXDebug { get; set; }
    public GuildCatClient? CatInfoDebug { get; set; }
    public bool GuildGiftSendEnabled { get; set; }
    public bool GuildGiftClaimEnabled { get; set; }
    public bool GuildGiftTaken { get; set; }

    /// <summary>In hours.</summary>
    public int GMTOffset { get; set; }
}
