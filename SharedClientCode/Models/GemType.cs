/*
 * Tells main gems from sub gems; an unset type reads as Main.
 */
namespace Brindle.Battle;

public enum GemType
{
    Main,
    Sub,
}
