using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>One side of a fight. A replay names its winner by the Uid.</summary>
public sealed record FightSide(string Uid, string Name, List<MonsterInstance> Mobs, int Rank)
{
    public string? GuildName { get; init; }
    public string? Favorite { get; init; }
    public string? Message { get; init; }
    public long TotalPower { get; init; }
    public RelationshipBuffs? StatBuffs { get; init; }
    public List<string>? PassiveBuffs { get; init; }
    public float CampusStatBonus { get; init; }
    public int WarWins { get; init; }
    public int TimePenalty { get; init; }
    public float FinalBaseStatScalar { get; init; } = 1;

    /// <summary>In a war, the key of the team.</summary>
    public string? Extra { get; init; }

    /// <summary>A player with some of the player's characters, in the order of the team.</summary>
    public static FightSide Of(Player player, List<MonsterInstance> mobs, World world) => new(player.Uid, player.Profile.CustomName ?? "", mobs, player.Rank)
    {
        GuildName = player.ProfileSeen.Gid is { } guild ? world.See<GuildIncidental>(guild)?.Name : null,
        Favorite = player.Profile.Favorite,
        Message = player.Profile.CustomMessage,
        TotalPower = player.TotalPower(),
        StatBuffs = player.RelationshipBuffs,
        CampusStatBonus = player.CampusStatBonus,
    };
}
