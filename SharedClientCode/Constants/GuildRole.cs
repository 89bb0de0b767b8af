namespace Duskmere;

public enum GuildRole
{
    GrandMaster,
    Master,
    Strategist,
    Minister,
    Commander,
    Knight,
    PendingSync,
}
