namespace Brindle.Battle;

/// <summary>
/// The behaviour of a buff. A kind overrides the hooks it answers; bi is the held buff, its Parent the holder.
/// Hooks run while the engine walks the field: what changes slots, waiting lists or buff lists is queued.
/// </summary>
public abstract class BuffComponent : BaseComponent
{
    public virtual void OnBuffApplied(BuffInstance bi, Battle battle)
    {
    }

    public virtual void OnBuffRemoved(BuffInstance bi, Battle battle)
    {
    }

    public virtual void NotifyBattleStarted(BuffInstance bi, Battle battle)
    {
    }

    public virtual void NotifyTimePassed(BuffInstance bi, Battle battle, int tuPassed)
    {
    }

    public virtual void NotifyMonsterEntered(BuffInstance bi, Battle battle, BattleMonsterInstance enteredMonster)
    {
    }

    public virtual void NotifyMonsterLeft(BuffInstance bi, Battle battle, BattleMonsterInstance leftMonster)
    {
    }

    public virtual void NotifyTurnStart(BuffInstance bi, Battle battle, BattleMonsterInstance activeMonster)
    {
    }

    /// <summary>Called after the decision, before the ability runs.</summary>
    public virtual void NotifyOnTurn(BuffInstance bi, Battle battle, BattleMonsterInstance activeMonster)
    {
    }

    public virtual void NotifyTurnEnd(BuffInstance bi, Battle battle, BattleMonsterInstance activeMonster)
    {
    }

    public virtual void NotifyTookDamage(
        BuffInstance bi, Battle battle, BattleMonsterInstance source, BattleMonsterInstance target, long amount, List<string>? flags)
    {
    }

    public virtual void NotifyDealtDamage(
        BuffInstance bi, Battle battle, BattleMonsterInstance source, BattleMonsterInstance target, long amount)
    {
    }

    public virtual void NotifyMonsterDeath(BuffInstance bi, Battle battle, BattleMonsterInstance? killer, BattleMonsterInstance dead)
    {
    }

    /// <summary>Called when the holder dies.</summary>
    public virtual void NotifyDied(BuffInstance bi, Battle battle, BattleMonsterInstance? killer)
    {
    }

    /// <summary>Not called yet, because an effect would change the results of battles that were already computed.</summary>
    public virtual void ModifyBuffDuration(BuffInstance bi, Battle battle, BuffInstance applyingBuff)
    {
    }

    public virtual int ModifyStunAmount(BuffInstance bi, Battle battle, int amount) => amount;

    public virtual float ModifyDamageAmount(
        BuffInstance bi, Battle battle, BattleMonsterInstance source, BattleMonsterInstance target, float damage, List<string>? flags)
    {
        return damage;
    }

    /// <summary>Returns true when the lists were changed.</summary>
    public virtual bool ModifyTargeting(
        BuffInstance bi,
        Battle battle,
        BattleMonsterInstance source,
        Ability ability,
        List<BattleMonsterInstance> targets,
        List<BattleMonsterInstance> protectees)
    {
        return false;
    }

    public virtual bool AllowBuffApply(BuffInstance bi, Battle battle, Buff applyingBuff, BattleMonsterInstance source) => true;

    /// <summary>Asked once for each use of an ability on the holder; it may count or play something.</summary>
    public virtual bool AllowHitTarget(
        BuffInstance bi, Battle battle, BattleMonsterInstance attacker, List<BattleMonsterInstance> targets, List<string>? abilityFlags)
    {
        return true;
    }

    /// <summary>The same question as <see cref="AllowHitTarget"/>, without any effect.</summary>
    public virtual bool CanAbilityHit(
        BuffInstance bi, Battle battle, BattleMonsterInstance attacker, List<BattleMonsterInstance> targets, List<string>? abilityFlags)
    {
        return true;
    }

    /// <summary>Not called yet, because an effect would change the results of battles that were already computed.</summary>
    public virtual void ModifyBuffTarget(
        BuffInstance bi, Battle battle, BattleMonsterInstance source, BuffInstance applyingBuff, BattleMonsterInstance target)
    {
    }

    public virtual bool IsProtector() => false;

    /// <summary>True makes the holder lose its turn, for this many time units.</summary>
    public virtual bool IsDisabled(out int delay)
    {
        delay = 0;
        return false;
    }

    public virtual void NotifyWillDie(BuffInstance bi, Battle battle, long startHp)
    {
    }

    public virtual float ScalarForStat(BuffInstance bi, Battle battle, BattleStats stat) => 0f;

    public virtual int ModifyTuAmount(BuffInstance bi, int tu) => tu;

    /// <summary>False keeps the holder at one hit point.</summary>
    public virtual bool AllowDeath(BuffInstance bi, Battle battle, long startHp, List<string>? flags, bool forceAllowDeath) => true;
}
