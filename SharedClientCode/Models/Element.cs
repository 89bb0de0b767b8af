/*
 * Names the element of a character or postcard; ElementAddress builds the icon's address from the
 * member's name.
 */
namespace Brindle.Battle;

public enum Element
{
    Fire,
    Water,
    Earth,
    Light,
    Dark,
}
