namespace Brindle.Battle;

/// <summary>The turn order: at most one monster at each time unit (TU), the lowest acts next.</summary>
public sealed class BattleQueue
{
    private readonly List<Entry> queue = new(2 * BattleTeam.ACTIVE_TEAM_SIZE);
    private readonly List<int> queueJumpers = [];

    private readonly record struct Entry(int Tu, BattleMonsterInstance Monster);

    public bool IsEmpty => queue.Count == 0;

    public BattleMonsterInstance MonsterAtFront => queue[0].Monster;

    public int TuAtFront => queue[0].Tu;

    /// <summary>Puts a monster at the first free time unit from <paramref name="tu"/> on.</summary>
    public void Add(int tu, BattleMonsterInstance monster)
    {
        while (MonsterAt(tu) != null)
        {
            tu++;
        }

        Put(tu, monster);
    }

    public void Add(int tu, BattleMonsterInstance monster, IBattleRandom tieBreaker) => Put(FightForTu(tu, tieBreaker), monster);

    public void Remove(BattleMonsterInstance monster)
    {
        var place = IndexOf(monster);
        if (place < 0)
        {
            throw new InvalidOperationException($"{monster} is not in the turn order");
        }

        queue.RemoveAt(place);
    }

    /// <summary>Lets time pass until the first monster is at 0, and returns how much passed.</summary>
    public int AdvanceQueueToFront()
    {
        if (IsEmpty)
        {
            return 0;
        }

        var tu = TuAtFront;
        if (tu != 0)
        {
            PassTu(tu);
        }

        return tu;
    }

    public void PassTu(int tu)
    {
        for (var i = 0; i < queue.Count; i++)
        {
            queue[i] = queue[i] with { Tu = queue[i].Tu - tu };
        }
    }

    /// <summary>Moves a monster by <paramref name="tu"/> time units, never before 0.</summary>
    public void AddTuToMonster(BattleMonsterInstance monster, int tu, bool priority)
    {
        var target = Math.Max(0, tu + TimeForMonster(monster));
        if (priority)
        {
            SetTuForMonsterWithPriority(monster, target);
        }
        else
        {
            SetTuForMonster(monster, target);
        }

        queueJumpers.Add(monster.Id);
    }

    /// <summary>Moves a monster to exactly this time unit; a monster that is there, and the run behind it, move back by one.</summary>
    public void SetTuForMonsterWithPriority(BattleMonsterInstance monster, int tu)
    {
        if (MonsterAt(tu) is { } occupant)
        {
            SetTuForMonsterWithPriority(occupant, tu + 1);
        }

        RemoveIfPresent(monster);
        Put(tu, monster);
    }

    /// <summary>Moves a monster to the first time unit that is free, or its own.</summary>
    public void SetTuForMonster(BattleMonsterInstance monster, int tu)
    {
        while (MonsterAt(tu) is { } occupant)
        {
            if (occupant == monster)
            {
                return;
            }

            tu++;
        }

        RemoveIfPresent(monster);
        Put(tu, monster);
    }

    public void SetTuForMonster(BattleMonsterInstance monster, int tu, SubtractiveGenerator tieBreaker)
    {
        tu = FightForTu(tu, new BattleRandom(tieBreaker));
        RemoveIfPresent(monster);
        Put(tu, monster);
    }

    /// <summary>-1 for a monster that is not in the turn order.</summary>
    public int TimeForMonster(BattleMonsterInstance monster)
    {
        var place = IndexOf(monster);
        return place < 0 ? -1 : queue[place].Tu;
    }

    public bool ContainsMonster(BattleMonsterInstance monster) => IndexOf(monster) >= 0;

    public SortedList<int, BattleMonsterInstance> GetQueue()
    {
        var copy = new SortedList<int, BattleMonsterInstance>(queue.Count);
        foreach (var entry in queue)
        {
            copy.Add(entry.Tu, entry.Monster);
        }

        return copy;
    }

    public SortedList<int, int> GetQueueById()
    {
        var copy = new SortedList<int, int>(queue.Count);
        foreach (var entry in queue)
        {
            copy.Add(entry.Tu, entry.Monster.Id);
        }

        return copy;
    }

    public List<int> GetQueueJumpersAndClear()
    {
        List<int> jumpers = [.. queueJumpers];
        ForgetQueueJumpers();
        return jumpers;
    }

    public void ForgetQueueJumpers() => queueJumpers.Clear();

    /// <summary>Each occupied time unit is a coin flip: push its monster back, or go on to the next.</summary>
    private int FightForTu(int tu, IBattleRandom tieBreaker)
    {
        for (; MonsterAt(tu) is { } occupant; tu++)
        {
            if (tieBreaker.RandomNext() % 2 != 0)
            {
                SetTuForMonsterWithPriority(occupant, tu + 1);
                break;
            }
        }

        return tu;
    }

    private BattleMonsterInstance? MonsterAt(int tu)
    {
        foreach (var entry in queue)
        {
            if (entry.Tu == tu)
            {
                return entry.Monster;
            }
        }

        return null;
    }

    private int IndexOf(BattleMonsterInstance monster)
    {
        for (var i = 0; i < queue.Count; i++)
        {
            if (queue[i].Monster == monster)
            {
                return i;
            }
        }

        return -1;
    }

    private void RemoveIfPresent(BattleMonsterInstance monster)
    {
        var place = IndexOf(monster);
        if (place >= 0)
        {
            queue.RemoveAt(place);
        }
    }

    private void Put(int tu, BattleMonsterInstance monster)
    {
        var place = queue.Count;
        while (place > 0 && queue[place - 1].Tu > tu)
        {
            place--;
        }

        queue.Insert(place, new Entry(tu, monster));
    }
}
