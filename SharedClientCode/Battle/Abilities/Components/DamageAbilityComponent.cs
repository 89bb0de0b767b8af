namespace Brindle.Battle;

/// <summary>A hit on every target. All of it is single precision, in the written order.</summary>
public sealed class DamageAbilityComponent : AbilityComponent
{
    public const float GLOBAL_ATTACK_SCALAR = 0.2f;

    public float BaseDamageScalar { get; set; } = 1;

    /// <summary>Added to the scalar while the condition at the same place holds for the target; without one, always.</summary>
    public List<float>? TargetDamageScalars { get; set; }

    public List<string?>? TargetDamageScalarConditions { get; set; }

    /// <summary>The same, with conditions for the user.</summary>
    public List<float>? SourceDamageScalars { get; set; }

    public List<string?>? SourceDamageScalarConditions { get; set; }

    /// <summary>What the user takes of the hit points it removed; 0.1 is a tenth.</summary>
    public float ReflectDamagePercent { get; set; }

    /// <summary>The time units to a target's turn at which the bonus for striking early is complete; 0 for no such bonus.</summary>
    public int TimeStrikeTargetTu { get; set; }

    public float TimeStrikeScalar { get; set; }
    public List<string>? Flags { get; set; }

    public static long CalculateScaledDamage(long typeAtk, long typeDef, long baseAtk, float scalar)
    {
        var power = typeAtk > typeDef
            ? (float)(typeAtk - typeDef + baseAtk)
            : baseAtk - (float)(typeDef - typeAtk) / typeDef * baseAtk;
        return Truncation.ToInt64(MathF.Ceiling(power * scalar));
    }

    public override void NotifyAbilityUsed(
        BattleMonsterInstance user,
        Ability ability,
        string? abilityEffect,
        List<BattleMonsterInstance> targets,
        MonsterAttackPacket packet)
    {
        var removed = 0L;
        foreach (var target in targets)
        {
            var startHp = target.Hp;
            var dealt = CalculateDamage(user.Battle!, ability, user, target, true);
            packet.AddEffectEntry(target.Id, user.Id, abilityEffect, dealt, target.Hp);
            removed += startHp - Math.Max(target.Hp, 0);
        }

        if (ReflectDamagePercent > 0)
        {
            var recoil = new Damage(Truncation.ToInt64(ReflectDamagePercent * removed), user, user) { IgnoreScalars = true };
            user.Battle!.PlayEffectOn(user, user, "BasicAttack", user.Battle.DealDamage(recoil, true));
        }
    }

    /// <summary>The damage of one hit. Without <paramref name="dealDamage"/> it only estimates.</summary>
    public long CalculateDamage(Battle battle, Ability ability, BattleMonsterInstance user, BattleMonsterInstance target, bool dealDamage)
    {
        var scalar = TotalScalorOnTarget(battle, user, target) * GLOBAL_ATTACK_SCALAR;
        var hit = new Damage(BaseDamage(battle, ability, user, target, scalar), user, target)
        {
            NotifyHit = true,
            NotifyHurt = true,
            AssignKiller = true,
            Flags = Flags,
        };
        return battle.DealDamage(hit, dealDamage);
    }

    public float TotalScalorOnTarget(Battle battle, BattleMonsterInstance user, BattleMonsterInstance target)
    {
        var scalar = AddScalars(BaseDamageScalar, TargetDamageScalars, TargetDamageScalarConditions, battle, target);
        scalar = AddScalars(scalar, SourceDamageScalars, SourceDamageScalarConditions, battle, user);
        if (TimeStrikeTargetTu > 0)
        {
            scalar += MathF.Min(TimeStrikeScalar, TimeStrikeScalar * ((float)battle.TuForMonster(target) / TimeStrikeTargetTu));
        }

        return scalar;
    }

    private static float AddScalars(
        float scalar, List<float>? scalars, List<string?>? conditions, Battle battle, BattleMonsterInstance monster)
    {
        for (var i = 0; i < (scalars?.Count ?? 0); i++)
        {
            var condition = i < (conditions?.Count ?? 0) ? conditions![i] : null;
            if (condition == null || battle.GetMonsterCondition(condition).IsConditionMet(monster, battle))
            {
                scalar += scalars![i];
            }
        }

        return scalar;
    }

    /// <summary>The damage before buffs of either side change it.</summary>
    internal static long BaseDamage(
        Battle battle, Ability ability, BattleMonsterInstance user, BattleMonsterInstance target, float scalar)
    {
        switch (ability.DamageType)
        {
            case DamageType.Physical:
                return CalculateScaledDamage(user.PAtk, target.PDef, user.Atk, scalar);

            case DamageType.Magical:
                return CalculateScaledDamage(user.MAtk, target.MDef, user.Atk, scalar);

            default:
                battle.LogError("Tried to do damage when DamageType was NoDamage");
                return 0;
        }
    }
}
