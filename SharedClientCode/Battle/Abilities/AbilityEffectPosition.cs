/*
 * Names the places at which a step of an AbilityEffect can appear.
 */
namespace Brindle.Battle;

public enum AbilityEffectPosition
{
    AllTargets,
    User,
    Enemy,
    Friendly,
    Center,
    AllyCenter,
    EnemyCenter,
}
