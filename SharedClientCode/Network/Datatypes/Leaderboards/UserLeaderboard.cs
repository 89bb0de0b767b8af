/*
 * Tells the player rankings apart, numbered by position from Event as 0 to ClusterArena as 6.
 */
namespace Duskmere;

public enum UserLeaderboard
{
    Event,
    Platoons,
    TotalPower,
    Arena,
    Rank,
    MobPower,
    ClusterArena,
}
