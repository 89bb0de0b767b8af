/*
 * Selects an accessory's SSR hammer, and its member names become part of recipe names.
 */
namespace Brindle.Battle;

public enum AccessoryType
{
    Ring,
    Neck,
    Ear,
}
