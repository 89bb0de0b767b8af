using System.Collections.Concurrent;

namespace Brindle.Battle;

/// <summary>The methods of <see cref="BuffComponent"/> that most kinds don't override, each under its own name.</summary>
[Flags]
internal enum BuffHooks
{
    None = 0,
    NotifyMonsterEntered = 1 << 0,
    NotifyMonsterLeft = 1 << 1,
    NotifyTurnStart = 1 << 2,
    NotifyOnTurn = 1 << 3,
    NotifyTookDamage = 1 << 4,
    NotifyDealtDamage = 1 << 5,
    NotifyMonsterDeath = 1 << 6,
    NotifyDied = 1 << 7,
    ModifyStunAmount = 1 << 8,
    ModifyDamageAmount = 1 << 9,
    ModifyTargeting = 1 << 10,
    AllowBuffApply = 1 << 11,
    AllowHitTarget = 1 << 12,
    CanAbilityHit = 1 << 13,
    IsProtector = 1 << 14,
    IsDisabled = 1 << 15,
    NotifyWillDie = 1 << 16,
    ScalarForStat = 1 << 17,
    ModifyTuAmount = 1 << 18,
    AllowDeath = 1 << 19,
}

internal static class BuffHooksOf
{
    private static readonly ConcurrentDictionary<Type, BuffHooks> known = new();

    /// <summary>
    /// The hooks that a kind of component answers. Most answer one or two, and a battle asks all buffs on the field several times in
    /// every step.
    /// </summary>
    public static BuffHooks Component(BuffComponent component)
    {
        return known.GetOrAdd(component.GetType(), static type =>
        {
            var answered = BuffHooks.None;
            foreach (var hook in Enum.GetValues<BuffHooks>())
            {
                if (hook != BuffHooks.None && type.GetMethod(hook.ToString())!.DeclaringType != typeof(BuffComponent))
                {
                    answered |= hook;
                }
            }

            return answered;
        });
    }
}
