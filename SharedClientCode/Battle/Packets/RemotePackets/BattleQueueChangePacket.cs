namespace Brindle.Battle;

public sealed class BattleQueueChangePacket : RemoteBattlePacket
{
    /// <summary>Time unit to monster id.</summary>
    public SortedList<int, int> queue = [];

    /// <summary>Ids of monsters that an effect moved since the turn order was last sent.</summary>
    public List<int> jumpers = [];
}
