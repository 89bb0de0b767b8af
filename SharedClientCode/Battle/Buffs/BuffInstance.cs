/*
 * Carries the per-battle state of one held buff and passes battle events and questions on to its
 * components, which keep no state themselves. NotifyBuffApplied must come first, with Parent set:
 * it stores the components and collects the hooks they answer, and until then there is nothing to
 * call. Later calls mostly go through Answering, which skips the buff when it is removed or no
 * component overrides the hook. Notifications reach the components in list order, yes-or-no
 * questions stop at the first decisive answer, and amounts are chained or summed.
 */
namespace Brindle.Battle;

/// <summary>
/// A buff that a monster holds. Once marked as removed it has no more effect, though it stays in its holder's list
/// until the step is over.
/// </summary>
public sealed class BuffInstance : IModelInstance<Buff>
{
    /// <summary>
    /// Shared by the instances as their "nothing to call" list, so nothing may ever be added to it.
    /// </summary>
    private static readonly List<BuffComponent> None = [];

    /// <summary>
    /// Holds the caller's list itself, not a copy; changing that list during a walk would break the
    /// loops below.
    /// </summary>
    private List<BuffComponent> components = None;
    /// <summary>
    /// Where components keep their state for this one buff, because a component object is shared
    /// between battles.
    /// </summary>
    private PropertyBag properties;
    /// <summary>
    /// The union of the hooks that the components answer, 0 until NotifyBuffApplied. With one
    /// component answering NotifyTurnStart (4) and another AllowDeath (524288) it is 524292.
    /// </summary>
    private BuffHooks hooks;
    private bool removed;

    public Buff? Buff { get; private set; }

    public string? ModelType { get; set; }

    /// <summary>The holder.</summary>
    public BattleMonsterInstance? Parent { get; set; }

    /// <summary>The monster that applied it.</summary>
    public BattleMonsterInstance? Source { get; set; }

    /// <summary>
    /// Also falls for a buff without a time limit, so a negative value here doesn't mean
    /// "permanent"; the model's Duration decides that.
    /// </summary>
    public int DurationLeft { get; set; } = -1;

    public int TimeInBattle { get; private set; }

    /// <summary>Turns that the holder has ended since it got the buff.</summary>
    public int TurnsInBattle { get; private set; }

    /// <summary>Set only in snapshots.</summary>
    public bool ShowIconConditionMet { get; private init; }

    public Buff? ModelSingleton
    {
        get => Buff;
        set => Buff = value;
    }

    /// <summary>
    /// True when a stat scalar may change without the buff list changing. Only a
    /// BattleStatScalarBuffComponent with a null Condition counts as constant; another kind that
    /// answers ScalarForStat is taken as variable, since its result can't be foreseen here.
    /// </summary>
    internal bool StatsHangOnConditions
    {
        get
        {
            foreach (var component in Answering(BuffHooks.ScalarForStat))
            {
                if (component is not BattleStatScalarBuffComponent { Condition: null })
                {
                    return true;
                }
            }

            return false;
        }
    }

    /// <summary>
    /// Restores the displayed values only. Components, Parent and Source stay unset, so the result
    /// answers no hooks.
    /// </summary>
    public static BuffInstance FromData(BuffInstanceData data)
    {
        return new BuffInstance
        {
            Buff = data.Buff,
            ModelType = data.ModelType,
            DurationLeft = data.DurationLeft,
            TimeInBattle = data.TimeInBattle,
            TurnsInBattle = data.TurnsInBattle,
            ShowIconConditionMet = data.ShowIconConditionMet,
        };
    }

    /// <summary>
    /// Needs the model to be cached. The icon condition is evaluated now, against the given holder,
    /// and stored as a plain bool; a buff without a condition counts as meeting it.
    /// </summary>
    public BuffInstanceData ToData(
        Battle battle, BattleMonsterInstance holder, IModelContainerProvider<MonsterConditions> monsterConditionsProvider)
    {
        var condition = Buff!.ShowIconCondition;
        return new BuffInstanceData
        {
            Buff = Buff,
            ModelType = ModelType,
            DurationLeft = DurationLeft,
            TimeInBattle = TimeInBattle,
            TurnsInBattle = TurnsInBattle,
            ShowIconConditionMet = string.IsNullOrEmpty(condition)
                || monsterConditionsProvider.Get(condition)!.IsConditionMet(holder, battle),
        };
    }

    public void CacheSingleton(IModelContainerProvider<Buff> container) => Buff = container.Get(ModelType!);

    public void CacheSingleton(Buff? model) => Buff = model;

    public void MarkRemoved()
    {
        removed = true;
        // Comes after the flag, so that a recalculation set off by it already gets 0 from
        // ScalarForStat.
        TellOfStats();
    }

    /// <summary>
    /// Expects Parent to be set, and Source too if the buff has an apply effect.
    /// </summary>
    public void NotifyBuffApplied(List<BuffComponent> buffComponents, Battle battle)
    {
        components = buffComponents;
        // The hooks are complete before any component runs, because OnBuffApplied may already lead
        // to questions to this buff, such as ScalarForStat during a stat recalculation.
        foreach (var component in components)
        {
            hooks |= BuffHooksOf.Component(component);
        }

        TellOfStats();

        foreach (var component in components)
        {
            component.OnBuffApplied(this, battle);
        }

        if (!string.IsNullOrEmpty(Buff!.ApplyEffect))
        {
            battle.PlayEffectOn(Parent!, Source!, Buff.ApplyEffect, 0, Buff.ApplyText, Buff.ApplyIcon, Buff.IsDebuff);
        }
    }

    /// <summary>
    /// Walks the components directly, not through Answering, which would return nothing for a buff
    /// already marked as removed and so skip its clean-up.
    /// </summary>
    public void NotifyBuffRemoved(Battle battle)
    {
        foreach (var component in components)
        {
            component.OnBuffRemoved(this, battle);
        }
    }

    /// <summary>The start of the battle reaches even a buff that was replaced while its holder entered.</summary>
    public void NotifyBattleStarted(Battle battle)
    {
        foreach (var component in components)
        {
            component.NotifyBattleStarted(this, battle);
        }
    }

    public void NotifyTimePassed(Battle battle, int tuPassed)
    {
        if (removed)
        {
            return;
        }

        DurationLeft -= tuPassed;
        TimeInBattle += tuPassed;
        // Components still get the tick in which the buff runs out, and see the counters already
        // updated.
        foreach (var component in components)
        {
            component.NotifyTimePassed(this, battle, tuPassed);
        }

        // With Duration 100, two ticks of 60 leave -20 and queue the removal. With Duration -1 the
        // counter falls to -61 after one such tick, yet the second test keeps the buff. Removal is
        // queued because the holder's buff list may be under iteration.
        if (DurationLeft <= 0 && Buff!.Duration >= 0)
        {
            battle.QueueBetweenStepAction(new RemoveBuffBetweenStepAction(this));
        }
    }

    public void NotifyTurnEnd(Battle battle, BattleMonsterInstance activeMonster)
    {
        if (removed)
        {
            return;
        }

        // Counted before the components run, so they see the turn that just ended included. Turns
        // of other monsters reach the components but don't count.
        if (activeMonster == Parent)
        {
            TurnsInBattle++;
        }

        foreach (var component in components)
        {
            component.NotifyTurnEnd(this, battle, activeMonster);
        }
    }

    public void NotifyTurnStart(Battle battle, BattleMonsterInstance activeMonster)
    {
        // Answering is evaluated once, before the loop: if a component gets this buff removed
        // midway, the remaining ones are still called.
        foreach (var component in Answering(BuffHooks.NotifyTurnStart))
        {
            component.NotifyTurnStart(this, battle, activeMonster);
        }
    }

    public void NotifyOnTurn(Battle battle, BattleMonsterInstance activeMonster)
    {
        foreach (var component in Answering(BuffHooks.NotifyOnTurn))
        {
            component.NotifyOnTurn(this, battle, activeMonster);
        }
    }

    public void NotifyMonsterEntered(Battle battle, BattleMonsterInstance enteredMonster)
    {
        foreach (var component in Answering(BuffHooks.NotifyMonsterEntered))
        {
            component.NotifyMonsterEntered(this, battle, enteredMonster);
        }
    }

    public void NotifyMonsterLeft(Battle battle, BattleMonsterInstance leftMonster)
    {
        foreach (var component in Answering(BuffHooks.NotifyMonsterLeft))
        {
            component.NotifyMonsterLeft(this, battle, leftMonster);
        }
    }

    public void NotifyMonsterDeath(Battle battle, BattleMonsterInstance? killer, BattleMonsterInstance dead)
    {
        foreach (var component in Answering(BuffHooks.NotifyMonsterDeath))
        {
            component.NotifyMonsterDeath(this, battle, killer, dead);
        }
    }

    public void NotifyDied(Battle battle, BattleMonsterInstance? killer)
    {
        foreach (var component in Answering(BuffHooks.NotifyDied))
        {
            component.NotifyDied(this, battle, killer);
        }
    }

    public void NotifyDealtDamage(Battle battle, BattleMonsterInstance attacker, BattleMonsterInstance defender, long finalDamage)
    {
        foreach (var component in Answering(BuffHooks.NotifyDealtDamage))
        {
            component.NotifyDealtDamage(this, battle, attacker, defender, finalDamage);
        }
    }

    public void NotifyTookDamage(
        Battle battle, BattleMonsterInstance attacker, BattleMonsterInstance defender, long finalDamage, List<string>? flags)
    {
        foreach (var component in Answering(BuffHooks.NotifyTookDamage))
        {
            component.NotifyTookDamage(this, battle, attacker, defender, finalDamage, flags);
        }
    }

    public void NotifyWillDie(Battle battle, long startHp)
    {
        foreach (var component in Answering(BuffHooks.NotifyWillDie))
        {
            component.NotifyWillDie(this, battle, startHp);
        }
    }

    /// <summary>
    /// The first refusal decides, and later components aren't asked.
    /// </summary>
    public bool AllowBuffApply(Battle battle, Buff buff, BattleMonsterInstance source)
    {
        foreach (var component in Answering(BuffHooks.AllowBuffApply))
        {
            if (!component.AllowBuffApply(this, battle, buff, source))
            {
                return false;
            }
        }

        return true;
    }

    public bool AllowDeath(Battle battle, long startHp, List<string>? flags, bool forceAllowDeath)
    {
        foreach (var component in Answering(BuffHooks.AllowDeath))
        {
            if (!component.AllowDeath(this, battle, startHp, flags, forceAllowDeath))
            {
                return false;
            }
        }

        return true;
    }

    public bool AllowHitTarget(
        Battle battle, BattleMonsterInstance attacker, List<BattleMonsterInstance> targets, List<string>? abilityFlags)
    {
        // Stopping at a refusal also means that later components, which may count uses, don't
        // notice this one.
        foreach (var component in Answering(BuffHooks.AllowHitTarget))
        {
            if (!component.AllowHitTarget(this, battle, attacker, targets, abilityFlags))
            {
                return false;
            }
        }

        return true;
    }

    public bool CanAbilityHit(
        Battle battle, BattleMonsterInstance attacker, List<BattleMonsterInstance> targets, List<string>? abilityFlags)
    {
        foreach (var component in Answering(BuffHooks.CanAbilityHit))
        {
            if (!component.CanAbilityHit(this, battle, attacker, targets, abilityFlags))
            {
                return false;
            }
        }

        return true;
    }

    public bool IsProtector()
    {
        foreach (var component in Answering(BuffHooks.IsProtector))
        {
            if (component.IsProtector())
            {
                return true;
            }
        }

        return false;
    }

    public bool ModifyTargeting(
        Battle battle,
        BattleMonsterInstance source,
        Ability ability,
        List<BattleMonsterInstance> targets,
        List<BattleMonsterInstance> protectees)
    {
        // At most one component changes the lists; the first to report a change ends the search.
        foreach (var component in Answering(BuffHooks.ModifyTargeting))
        {
            if (component.ModifyTargeting(this, battle, source, ability, targets, protectees))
            {
                return true;
            }
        }

        return false;
    }

    public bool IsDisabled(out int delay)
    {
        foreach (var component in Answering(BuffHooks.IsDisabled))
        {
            if (component.IsDisabled(out delay))
            {
                return true;
            }
        }

        // Also discards a delay written by a component that answered false.
        delay = 0;
        return false;
    }

    public float ModifyDamageAmount(
        Battle battle, BattleMonsterInstance source, BattleMonsterInstance target, float damage, List<string>? flags)
    {
        // Each result feeds the next component, so order matters: doubling 100 and then adding 10
        // gives 210, the reverse 220.
        foreach (var component in Answering(BuffHooks.ModifyDamageAmount))
        {
            damage = component.ModifyDamageAmount(this, battle, source, target, damage, flags);
        }

        return damage;
    }

    public int ModifyTuAmount(int tu)
    {
        foreach (var component in Answering(BuffHooks.ModifyTuAmount))
        {
            tu = component.ModifyTuAmount(this, tu);
        }

        return tu;
    }

    public int ModifyStunAmount(Battle battle, int amount)
    {
        foreach (var component in Answering(BuffHooks.ModifyStunAmount))
        {
            amount = component.ModifyStunAmount(this, battle, amount);
        }

        return amount;
    }

    public float ScalarForStat(Battle battle, BattleStats stat)
    {
        // Scalars add up instead of compounding: two of 0.25 give 0.5, not 0.5625.
        var sum = 0f;
        foreach (var component in Answering(BuffHooks.ScalarForStat))
        {
            sum += component.ScalarForStat(this, battle, stat);
        }

        return sum;
    }

    /// <summary>Exactly this type; a derived one doesn't count.</summary>
    public bool HasComponentOfType(Type type) => components.Exists(component => component.GetType() == type);

    /// <summary>
    /// The runtime type of the value matters for reading: a long stored here isn't found by a
    /// lookup for int.
    /// </summary>
    public void SetProperty(string key, object value) => properties.Set(key, value);

    /// <summary>Finds a value only under exactly the type it was stored with.</summary>
    public bool TryGetProperty<T>(string key, out T? value) => properties.TryGet(key, out value);

    /// <summary>
    /// Returns the new count. A missing key counts as 0, so the first call stores and returns 1.
    /// </summary>
    public int IncrementProperty(string key)
    {
        TryGetProperty<int>(key, out var count);
        SetProperty(key, count + 1);
        return count + 1;
    }

    /// <summary>
    /// Returns the whole list if at least one component answers; the others then run the base
    /// method, which changes nothing.
    /// </summary>
    private List<BuffComponent> Answering(BuffHooks hook) => removed || (hooks & hook) == 0 ? None : components;

    private void TellOfStats()
    {
        // Tests the bits directly, because Answering is already empty when MarkRemoved calls this.
        if ((hooks & BuffHooks.ScalarForStat) != 0)
        {
            Parent!.OnStatBuffsChanged();
        }
    }
}
