namespace Duskmere;

public sealed class WarCommandResponse : GameResponse
{
    public ClusterWarList? ClusterWars { get; set; }
    public bool ClusterGuildBlocked { get; set; }
}
