/*
 * Grades accessories and sub accessories; at SSR, pricing replaces the general hammer with one for
 * the item's type.
 */
namespace Brindle.Battle;

public enum AccessoryRarity
{
    F,
    E,
    D,
    C,
    B,
    A,
    R,
    SR,
    SSR,
}
