using Duskmere;

namespace Nightlore.Server;

/// <summary>Rules of the houses, from "Server/House.json".</summary>
public sealed class HouseRules
{
    /// <summary>Experience for a member's first visit each day.</summary>
    public int LoginExp { get; set; }
    public int GoldPerRank { get; set; }
    public int FishExpPerRarity { get; set; }
    public int RaidExp { get; set; }
    public int WarWinExp { get; set; }

    /// <summary>Package of the daily gift.</summary>
    public string Gift { get; set; } = "";
    public int SecondsPerFish { get; set; }

    /// <summary>Affinity that the fishing character gains with each catch.</summary>
    public int AffinityPerFish { get; set; }

    /// <summary>The most fish in the tank; the oldest leave it.</summary>
    public int MostFish { get; set; }

    /// <summary>Weights of the draw by kind.</summary>
    public Dictionary<string, int> FishOdds { get; set; } = [];
    public Dictionary<int, double> VisitsPerDayByRarity { get; set; } = [];

    /// <summary>Factor for the visits of a cat whose favourite fish isn't in the tank.</summary>
    public double ShareWithoutFavorite { get; set; }

    /// <summary>By days of the head's absence, the lowest role that may take over.</summary>
    public Dictionary<int, GuildRole> OverthrowAfterDays { get; set; } = [];
    public int MostApplications { get; set; }

    /// <summary>Number of members up to which neighbours apply to a player's house.</summary>
    public int MembersSought { get; set; }

    /// <summary>Notices that neighbours write in a day, where their role allows it.</summary>
    public double NoticesPerDay { get; set; }

    public static HouseRules Of(WorldContent content) => content.Once(static x => x.Read<HouseRules>("Server/House.json"));

    public static List<string> IconsOf(WorldContent content) =>
        content.Once(static x => x.Read<ClientConfig>($"{WorldContent.Version}/ClientConfig.json")).GuildIcons ?? [];

    public string DrawFish(Chance chance) => chance.Draw([.. FishOdds], static x => x.Value).Key;
}
