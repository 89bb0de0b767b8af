namespace Brindle.Battle;

/// <summary>The whole state: both teams and the turn order.</summary>
public sealed class BattleUpdatePacket : RemoteBattlePacket
{
    public BattleTeamData team1;
    public BattleTeamData team2;

    /// <summary>Time unit to monster id.</summary>
    public SortedList<int, int> queue = [];

    /// <summary>Ids of monsters that an effect moved since the turn order was last sent.</summary>
    public List<int> queueJumpers = [];
}
