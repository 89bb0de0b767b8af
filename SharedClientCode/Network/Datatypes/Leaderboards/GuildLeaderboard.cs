/*
 * Tells the guild rankings apart; numbers follow the order, so inserting a member renumbers later
 * ones.
 */
namespace Duskmere;

public enum GuildLeaderboard
{
    GuildLevel,
    GuildTotalPower,
    GuildFame,
    GuildFameMidnight,
}
