/*
 * Names the values to rank monsters by; None is the default.
 */
namespace Brindle.Battle;

public enum MonsterRanker
{
    None,
    CurrentTU,
    CurrentHP,
    Rarity,
}
