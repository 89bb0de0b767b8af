/*
 * Ranks rarities in ascending order; MaxLimitBreaks calculates with the numeric values, so R gives
 * 5 and SSR 7.
 */
namespace Brindle.Battle;

public enum MonsterRarity
{
    R,
    SR,
    SSR,
}
