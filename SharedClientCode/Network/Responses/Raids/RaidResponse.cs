namespace Duskmere;

public sealed class RaidResponse : GameResponse
{
    /// <summary>Seconds left in this period; 0 or less, seconds until the next one starts.</summary>
    public long RaidTiming { get; set; }

    /// <summary>Damage by user id. Together they must reach <see cref="BossHp"/>.</summary>
    public Dictionary<string, int>? Hits { get; set; }

    public long BossHp { get; set; }
    public PackagePayout? Payout { get; set; }
    public Dictionary<string, RaidCategoryClient>? Raids { get; set; }
    public RaidClient? RaidState { get; set; }
    public int Wins { get; set; }
    public int MaxWinsAllowed { get; set; }
    public bool HadBonusCharacter { get; set; }
}
