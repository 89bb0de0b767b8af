namespace Brindle.Battle;

/// <summary>Something that happened in a battle, sent to the view in the order in which it happened.</summary>
public abstract class RemoteBattlePacket
{
    public float delay;
}
