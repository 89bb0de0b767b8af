namespace Brindle.Battle;

public sealed class BattleFinishedPacket : RemoteBattlePacket
{
    /// <summary>The id of the winning team; null for a draw.</summary>
    public string? winner;

    public bool draw;
}
