namespace Nightlore.Server;

/// <summary>Banners with their prices and chances, from "Server/Summons.json".</summary>
public sealed class SummonRules
{
    public Dictionary<string, Banner> Banners { get; set; } = [];

    /// <summary>The banner and the number of a new player's first summons. The last one is of the highest rarity.</summary>
    public string FirstBanner { get; set; } = "";
    public int FirstCount { get; set; }

    /// <summary>The banners that haven't ended, by name.</summary>
    public Dictionary<string, Banner> OpenAt(long now) => Banners.Where(x => x.Value.Client.Stop <= 0 || x.Value.Client.Stop > now).ToDictionary();
}
