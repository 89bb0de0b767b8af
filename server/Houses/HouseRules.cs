using Duskmere;

namespace Nightlore.Server;

/// <summary>What a house earns, catches and is visited by: "Server/House.json".</summary>
public sealed class HouseRules
{
    /// <summary>Of a member's first visit each day.</summary>
    public int LoginExp { get; set; }
    public int GoldPerRank { get; set; }
    public int FishExpPerRarity { get; set; }
    public int RaidExp { get; set; }
    public int WarWinExp { get; set; }

    /// <summary>The package that everybody finds in the house after eight in the evening.</summary>
    public string Gift { get; set; } = "";
    public int SecondsPerFish { get; set; }

    /// <summary>Whoever fishes becomes a better friend of the one who holds the rod.</summary>
    public int AffinityPerFish { get; set; }

    /// <summary>Older ones are put back into the pond.</summary>
    public int MostFish { get; set; }

    /// <summary>Weights by kind.</summary>
    public Dictionary<string, int> FishOdds { get; set; } = [];
    public Dictionary<int, double> VisitsPerDayByRarity { get; set; } = [];

    /// <summary>A cat that doesn't find the fish it likes best comes that much more rarely.</summary>
    public double ShareWithoutFavorite { get; set; }

    /// <summary>Days after which members of that role, and all above it, may take the house over from a head who stays away.</summary>
    public Dictionary<int, GuildRole> OverthrowAfterDays { get; set; } = [];
    public int MostApplications { get; set; }

    /// <summary>Neighbours apply to a player's house until it has so many members.</summary>
    public int MembersSought { get; set; }

    /// <summary>How often the noticeboard is written anew where neighbours may.</summary>
    public double NoticesPerDay { get; set; }

    public static HouseRules Of(WorldContent content) => content.Once(static x => x.Read<HouseRules>("Server/House.json"));

    public static List<string> IconsOf(WorldContent content) => content.Once(static x => x.Read<ClientConfig>($"{WorldContent.Version}/ClientConfig.json")).GuildIcons ?? [];

    public string DrawFish(Chance chance) => chance.Draw([.. FishOdds], static x => x.Value).Key;
}
