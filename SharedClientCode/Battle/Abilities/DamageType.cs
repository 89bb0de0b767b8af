namespace Brindle.Battle;

/// <summary>Which attack meets which defence.</summary>
public enum DamageType
{
    Physical,
    Magical,
    NoDamage,
}
