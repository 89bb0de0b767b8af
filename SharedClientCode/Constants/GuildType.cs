namespace Duskmere;

public enum GuildType
{
    Open,
    Closed,
}
