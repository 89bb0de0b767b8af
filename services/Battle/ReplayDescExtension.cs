using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>Reads the player's side of a replay, or the other one. A player who took no part sees it as the second side does.</summary>
public static class ReplayDescExtension
{
    public static bool IsP1(this ReplayDesc replay, PlayerProfile player, bool other) => (player.Uid == replay.Config?.P1) ^ other;

    public static T? GetValue<T>(
        this ReplayDesc replay, PlayerProfile player, bool other, Func<ServerBattleConfig, T> first, Func<ServerBattleConfig, T> second) =>
        replay.Config is { } config ? replay.IsP1(player, other) ? first(config) : second(config) : default;

    public static string? GetUid(this ReplayDesc replay, PlayerProfile player, bool other) =>
        replay.GetValue(player, other, static x => x.P1, static x => x.P2);

    public static string? GetName(this ReplayDesc replay, PlayerProfile player, bool other) =>
        replay.GetValue(player, other, static x => x.P1Name, static x => x.P2Name);

    public static string? GetFavorite(this ReplayDesc replay, PlayerProfile player, bool other) =>
        replay.GetValue(player, other, static x => x.P1Favorite, static x => x.P2Favorite);

    public static string? GetGuildName(this ReplayDesc replay, PlayerProfile player, bool other) =>
        replay.GetValue(player, other, static x => x.P1GuildName, static x => x.P2GuildName);

    public static string? GetMessage(this ReplayDesc replay, PlayerProfile player, bool other) =>
        replay.GetValue(player, other, static x => x.P1Message, static x => x.P2Message);

    public static long GetTPower(this ReplayDesc replay, PlayerProfile player, bool other) =>
        replay.GetValue(player, other, static x => x.P1TPower, static x => x.P2TPower);

    public static List<MonsterInstance>? GetMobs(this ReplayDesc replay, PlayerProfile player, bool other, IModelMultiContainerProvider catalogues) =>
        GetMobs(replay.GetValue(player, other, static x => x.P1Mobs, static x => x.P2Mobs), catalogues);

    /// <summary>The same list, each character and what it wears with their records.</summary>
    public static List<MonsterInstance>? GetMobs(List<MonsterInstance>? mobs, IModelMultiContainerProvider catalogues)
    {
        foreach (var mob in mobs ?? [])
            mob.CacheAllSingletonsIfNeeded(catalogues);
        return mobs;
    }
}
