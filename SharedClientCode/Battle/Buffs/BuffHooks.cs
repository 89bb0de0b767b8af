using System.Collections.Concurrent;

namespace Brindle.Battle;

/// <summary>The questions and events of a <see cref="BuffComponent"/>, each under the name of its method.</summary>
[Flags]
internal enum BuffHooks
{
    None = 0,
    OnBuffApplied = 1 << 0,
    OnBuffRemoved = 1 << 1,
    NotifyBattleStarted = 1 << 2,
    NotifyTimePassed = 1 << 3,
    NotifyMonsterEntered = 1 << 4,
    NotifyMonsterLeft = 1 << 5,
    NotifyTurnStart = 1 << 6,
    NotifyOnTurn = 1 << 7,
    NotifyTurnEnd = 1 << 8,
    NotifyTookDamage = 1 << 9,
    NotifyDealtDamage = 1 << 10,
    NotifyMonsterDeath = 1 << 11,
    NotifyDied = 1 << 12,
    ModifyBuffDuration = 1 << 13,
    ModifyStunAmount = 1 << 14,
    ModifyDamageAmount = 1 << 15,
    ModifyTargeting = 1 << 16,
    AllowBuffApply = 1 << 17,
    AllowHitTarget = 1 << 18,
    CanAbilityHit = 1 << 19,
    ModifyBuffTarget = 1 << 20,
    IsProtector = 1 << 21,
    IsDisabled = 1 << 22,
    NotifyWillDie = 1 << 23,
    ScalarForStat = 1 << 24,
    ModifyTuAmount = 1 << 25,
    AllowDeath = 1 << 26,
}

internal static class BuffHooksOf
{
    private static readonly ConcurrentDictionary<Type, BuffHooks> known = new();

    /// <summary>
    /// The hooks that a kind of component answers. Most buffs answer one or two of 27, and a battle asks all buffs on the field
    /// several times in every step.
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
