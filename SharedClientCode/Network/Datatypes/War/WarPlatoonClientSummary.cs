namespace Duskmere;

public sealed class WarPlatoonClientSummary
{
    public List<string>? Mobs { get; set; }

    /// <summary>Index of the character that represents the platoon on the map.</summary>
    public int BestMob { get; set; }

    /// <summary>Of each character in <see cref="Mobs"/>.</summary>
    public List<int>? Awakenings { get; set; }

    public long TotalPower { get; set; }
}
