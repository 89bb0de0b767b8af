/*
 * Carries an ability from its name to its consequences. ExecuteAbility settles the targets, lets
 * protectors and AllowHitTarget change them, queues the attack packet, runs the components in
 * order and then charges the costs. Components call back into DealDamage, ApplyBuff and
 * PlayEffectOn. Monsters brought to 0 Hp stay on the field until DoMonsterDeaths removes them.
 * IsHeard decides whether effects and guards are recorded for a view; the battle itself runs the
 * same either way.
 */
using System.Runtime.InteropServices;

namespace Brindle.Battle;

/// <summary>What happens when a monster uses an ability, and what it leaves behind: buffs, effects, deaths.</summary>
public sealed partial class Battle
{
    /// <summary>
    /// Filled by ComponentsOf on first use and kept for the battle. The same list is handed out
    /// each time, so callers must not change it.
    /// </summary>
    private readonly Dictionary<Ability, List<AbilityComponent>> abilityParts = [];
    private readonly Dictionary<Buff, List<BuffComponent>> buffParts = [];
    /// <summary>
    /// Returned by PlayEffectOn when nobody listens, to spare an allocation. The next call
    /// overwrites it, so its values must not be relied on later.
    /// </summary>
    private readonly EffectEntry unheardEffect = new();

    /// <summary>The characters who were hit in a friend's place since the last attack packet.</summary>
    private readonly List<(int Guard, int Friend)> guards = [];

    /// <summary>The monster at the front uses an ability. Costs are charged after its components ran.</summary>
    public void ExecuteAbility(string abilityName, List<BattleMonsterInstance> targets)
    {
        var user = ActiveMonster;
        var ability = GetAbility(abilityName);
        var targeting = GetTargeting(ability.Targeting);
        if (!targeting.ShowTargeting)
        {
            // Where the targeting shows no choice, the list passed in is ignored.
            targets = targeting.ResolveTargets(user, this);
        }

        // This may edit the list in place. It comes before the AllowHitTarget check so that a
        // protector who stepped in is checked as well.
        LetProtectorsStepIn(user, ability, targets);

        var hitTargets = new List<BattleMonsterInstance>(targets.Count);
        foreach (var target in targets)
        {
            if (target.AllowHitTarget(this, user, targets, ability.Flags))
            {
                hitTargets.Add(target);
            }
        }

        var packet = !IsHeard
            ? MonsterAttackPacket.Unheard
            : new() { bmi = user.Id, abilityName = abilityName, targets = hitTargets.ConvertAll(static target => target.Id) };

        TellGuards(packet);
        // Fixed before the components run, so a buff that this ability puts on its user can't
        // change the cost of the same use.
        var tuCost = user.ModifyTuAmount(ability.TUCost);
        // Queued before it is complete: the components fill this same object, and packets they add
        // themselves come after it.
        AddPacket(packet);
        user.NotifyAbilityUsed(ability);

        var effect = user.Mi!.Monster!.AbilityEffects?.GetValueOrDefault(abilityName);
        foreach (var component in ComponentsOf(ability))
        {
            component.NotifyAbilityUsed(user, ability, effect, hitTargets, packet);
        }

        // Charged last, so components still see the user's spirit as it was before payment, and
        // spirit they grant arrives before the cost is taken.
        AddTuToMonster(user, tuCost, false);
        AdjustSpirit(-ability.SpiritCost, user);
        AdjustTeamSpirit(-ability.TeamSpiritCost, TeamForMonster(user));
    }

    /// <summary>Returns the final damage. Without <paramref name="dealDamage"/> it only estimates, and draws no random numbers.</summary>
    public long DealDamage(in Damage damage, bool dealDamage) => damage.DoDamage(this, dealDamage);

    public void ApplyBuff(string buffName, BattleMonsterInstance target, BattleMonsterInstance source)
    {
        var buff = Require(buffs, buffName);
        target.ApplyBuff(buff, this, ComponentsOf(buff), source);
        // Buffs may change what the view shows of a monster, so both adding and removing one mark
        // it.
        MarkViewDirty();
    }

    public void RemoveBuff(BuffInstance instance)
    {
        instance.Parent!.RemoveBuff(this, instance);
        MarkViewDirty();
    }

    /// <summary>Applies buffs after the step: each buff to every target, then the next buff.</summary>
    public void QueueBuffs(List<string>? buffNames, List<BattleMonsterInstance> targets, BattleMonsterInstance source)
    {
        foreach (var buff in CollectionsMarshal.AsSpan(buffNames))
        {
            foreach (var target in targets)
            {
                QueueBetweenStepAction(new ApplyBuffBetweenStepAction(buff, target, source));
            }
        }
    }

    /// <summary>Records an effect for the view; all effects of a step go out together.</summary>
    public EffectEntry PlayEffectOn(
        BattleMonsterInstance target,
        BattleMonsterInstance user,
        string? effect,
        long damage,
        string? text = null,
        string? icon = null,
        bool isDebuffIcon = false)
    {
        var entry = IsHeard ? new() : unheardEffect;
        (entry.target, entry.user, entry.effect) = (target.Id, user.Id, effect);
        (entry.damage, entry.remainingHp) = (damage, target.Hp);
        (entry.text, entry.icon, entry.isDebuffIcon) = (text, icon, isDebuffIcon);
        if (IsHeard)
        {
            pendingEffects.Add(entry);
        }

        return entry;
    }

    /// <summary>
    /// Answers without building a list. A monster with 0 Hp or less is pending for as long as it
    /// remains in Field.
    /// </summary>
    public bool HasPendingDeaths
    {
        get
        {
            foreach (var monster in Field)
            {
                if (monster.Hp <= 0)
                {
                    return true;
                }
            }

            return false;
        }
    }

    /// <summary>
    /// Returns a new list, which lets DoMonsterDeaths take monsters off the field while it walks
    /// through it.
    /// </summary>
    public List<BattleMonsterInstance> PendingDeaths()
    {
        var dying = new List<BattleMonsterInstance>();
        foreach (var monster in Field)
        {
            if (monster.Hp <= 0)
            {
                dying.Add(monster);
            }
        }

        return dying;
    }

    /// <summary>
    /// Buries all who are pending at the time of the call. The list is taken once, so a monster
    /// brought to 0 Hp by these notifications waits for the next call.
    /// </summary>
    public void DoMonsterDeaths()
    {
        if (!HasPendingDeaths)
        {
            return;
        }

        var dying = PendingDeaths();
        foreach (var monster in dying)
        {
            // The dying monster is told while it still has its place in team and queue; the
            // general notice follows once it has left both.
            monster.NotifyDied(this);
            TeamForMonster(monster).RemoveDeadMonsterFromActive(monster);
            battleQueue.Remove(monster);
            // Queued rather than done here, so its buffs are still on it when NotifyMonsterDeath
            // runs.
            QueueBetweenStepAction(new ClearBuffsBetweenStepAction(monster));
            MarkViewDirty();
            NotifyMonsterDeath(monster.SourceOfDeath, monster);
            // A death need not have a killer: ChanceToDieAbilityComponent sets Hp to 0 without
            // assigning one, for example.
            if (monster.SourceOfDeath != null)
            {
                monster.SourceOfDeath.Kills++;
            }
        }

        // Called once for the whole group, after the last of them has left the field.
        NotifyMonstersLeft(dying);
    }

    public Ability GetAbility(string name) => Require(abilities, name);

    public BattleTargeting GetTargeting(string? name) => Require(targetings, name);

    public MonsterConditions GetMonsterCondition(string name) => Require(monsterConditions, name);

    /// <summary>The condition that a targeting rule puts on every target, if it has one.</summary>
    public MonsterConditions? GetTargetingMonsterCondition(string? targeting)
    {
        return GetTargeting(targeting).TargetingCondition is { } condition ? GetMonsterCondition(condition) : null;
    }

    public List<BattleMonsterInstance> ResolveTargeting(BattleMonsterInstance user, string? targeting)
    {
        return GetTargeting(targeting).ResolveTargets(user, this);
    }

    public List<string>? FlagsForAbility(string ability) => GetAbility(ability).Flags;

    /// <summary>
    /// Looks at the resolved components, so a name that Find left out doesn't count.
    /// </summary>
    public bool AbilityContainsComponentOfType<T>(Ability ability)
        where T : AbilityComponent
    {
        foreach (var component in ComponentsOf(ability))
        {
            if (component is T)
            {
                return true;
            }
        }

        return false;
    }

    /// <summary>
    /// No name means that the ability gives no guidance, which is not an error.
    /// </summary>
    internal AbilityAI? GetAbilityAI(string? name) => name == null ? null : Require(abilityAIs, name);

    /// <summary>
    /// Goes from the ability's Config to an AbilityConfig and from its names to the components,
    /// keeping their order because they act in it. Missing names are logged only at the first
    /// lookup, since the result is cached.
    /// </summary>
    internal List<AbilityComponent> ComponentsOf(Ability ability)
    {
        if (!abilityParts.TryGetValue(ability, out var parts))
        {
            abilityParts[ability] = parts = Find(abilityComponents, Require(abilityConfigs, ability.Config).Components);
        }

        return parts;
    }

    /// <summary>
    /// A buff lists its component names itself, so no config record stands between.
    /// </summary>
    private List<BuffComponent> ComponentsOf(Buff buff)
    {
        if (!buffParts.TryGetValue(buff, out var parts))
        {
            buffParts[buff] = parts = Find(buffComponents, buff.Components);
        }

        return parts;
    }

    /// <summary>A name without a record is reported and left out.</summary>
    private List<T> Find<T>(IModelContainerProvider<T> provider, List<string>? names)
        where T : BaseComponent
    {
        var components = new List<T>(names?.Count ?? 0);
        foreach (var name in CollectionsMarshal.AsSpan(names))
        {
            if (provider.Get(name) is { } component)
            {
                components.Add(component);
            }
            else
            {
                LogError($"No {typeof(T).Name} is named {name}; left out");
            }
        }

        return components;
    }

    /// <summary>
    /// Stores ids for the next packet. Nothing is kept when unheard, so TellGuards then has nothing
    /// to write into the Unheard packet.
    /// </summary>
    internal void NoteGuard(BattleMonsterInstance guard, BattleMonsterInstance friend)
    {
        if (IsHeard)
        {
            guards.Add((guard.Id, friend.Id));
        }
    }

    internal void TellGuards(MonsterAttackPacket packet)
    {
        if (guards.Count > 0)
        {
            packet.guards.AddRange(guards);
            // Cleared after copying, so each pair is told in one packet only.
            guards.Clear();
        }
    }

    /// <summary>Protectors draw for their order even when no friend needs one: the draws decide the battle.</summary>
    private void LetProtectorsStepIn(BattleMonsterInstance user, Ability ability, List<BattleMonsterInstance> targets)
    {
        List<BattleMonsterInstance>? protectors = null;
        List<BattleMonsterInstance>? protectees = null;
        foreach (var monster in EnemyTeamForMonster(user).Field)
        {
            // True for a protector who isn't a target and for a target who isn't a protector. A
            // targeted protector already takes its own hit, and an untargeted other monster needs
            // no help, so both are left out.
            if (monster.IsProtector() != targets.Contains(monster))
            {
                (targets.Contains(monster) ? protectees ??= [] : protectors ??= []).Add(monster);
            }
        }

        if (protectors == null)
        {
            return;
        }

        Random.OrderByDraw(protectors);
        foreach (var protector in protectors)
        {
            // Checked after the draw and again before each protector, because ModifyTargeting
            // receives the list and can shorten it.
            if (protectees is not { Count: > 0 })
            {
                return;
            }

            protector.ModifyTargeting(this, user, ability, targets, protectees);
        }
    }
}
