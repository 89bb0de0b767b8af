namespace Brindle.Battle;

/// <summary>Walks the monsters on a team's field in slot order, without allocating.</summary>
public readonly struct OccupiedSlots(List<BattleMonsterInstance?> slots)
{
    public bool Any => GetEnumerator().MoveNext();

    public int Count
    {
        get
        {
            var count = 0;
            foreach (var _ in this)
            {
                count++;
            }

            return count;
        }
    }

    public Enumerator GetEnumerator() => new(slots);

    public struct Enumerator(List<BattleMonsterInstance?> slots)
    {
        private int slot = -1;

        public readonly BattleMonsterInstance Current => slots[slot]!;

        public bool MoveNext()
        {
            while (++slot < slots.Count)
            {
                if (slots[slot] != null)
                {
                    return true;
                }
            }

            return false;
        }
    }
}
