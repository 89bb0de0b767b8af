/*
 * Lets foreach skip the empty slots; foreach needs only GetEnumerator, MoveNext and Current, so no
 * interface is implemented and nothing is boxed.
 */
namespace Brindle.Battle;

/// <summary>Walks the monsters on one team's field, or on one and then the other's, in slot order and without allocating.</summary>
public readonly struct OccupiedSlots(List<BattleMonsterInstance?> slots, List<BattleMonsterInstance?>? otherSlots = null)
{
    /// <summary>
    /// Stops at the first monster, while Count walks them all.
    /// </summary>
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

    public Enumerator GetEnumerator() => new(slots, otherSlots);

    public struct Enumerator(List<BattleMonsterInstance?> slots, List<BattleMonsterInstance?>? otherSlots)
    {
        /// <summary>
        /// MoveNext steps before it looks, so -1 makes the walk start at slot 0.
        /// </summary>
        private int slot = -1;

        /// <summary>
        /// Valid only after MoveNext has returned true.
        /// </summary>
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

            if (otherSlots == null)
            {
                return false;
            }

            (slots, otherSlots, slot) = (otherSlots, null, -1);
            // Goes one level deep at most, since otherSlots is null by now. Slots [null, A] and
            // [B] give A, then B.
            return MoveNext();
        }
    }
}
