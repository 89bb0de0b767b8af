namespace Brindle.Battle;

/// <summary>
/// Whose turn it is. A turn belongs to the monster that began it until that monster acts. It is lost when the monster dies, leaves the field or
/// is held up: a monster that was held up begins a new turn when its time comes. An extra turn that another monster gets meanwhile comes right after.
/// </summary>
public sealed partial class Battle
{
    private BattleMonsterInstance? turnHolder;

    public BattleMonsterInstance ActiveMonster => battleQueue.MonsterAtFront;

    public BattleTeam ActiveTeam => TeamForMonster(ActiveMonster);

    public bool ActiveTeamIsAI => ActiveTeam.Ai;

    public bool QueueIsAtFront => !battleQueue.IsEmpty && battleQueue.TuAtFront == 0;

    /// <summary>Whether a turn has begun and is not lost: its monster is at the front.</summary>
    internal bool IsTurnRunning => turnHolder is { Hp: > 0 } && battleQueue.TimeForMonster(turnHolder) == 0;

    public void MoveMonsterToFront(BattleMonsterInstance monster) => MoveMonsterToTu(monster, IsTurnRunning && monster != turnHolder ? 1 : 0);

    internal void BeginTurn() => turnHolder = ActiveMonster;

    /// <summary>The monster acts, and from here on others may come before it.</summary>
    internal BattleMonsterInstance SpendTurn()
    {
        turnHolder = null;
        return ActiveMonster;
    }
}
