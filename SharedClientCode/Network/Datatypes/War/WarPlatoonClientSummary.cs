namespace Duskmere;

public sealed class WarPlatoonClientSummary
{
    public List<string>? Mobs { get; set; }

    /// <summary>The team's character on the map, by its place in the team.</summary>
    public int BestMob { get; set; }

    /// <summary>Of each character in <see cref="Mobs"/>.</summary>
    public List<int>? Awakenings { get; set; }

    public long TotalPower { get; set; }
}
