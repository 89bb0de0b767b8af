/*
 * Turns a fighter into the lists and details its sheet shows. UpdateDataToMonster empties
 * everything, then looks up the abilities, passives and unique buff of the fighter's model and
 * picks those current buffs that have a visible icon. The ShowDetails methods fill a panel the
 * view hands in, with the buff container for further lookups.
 */
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;

namespace Nightlore;

/// <summary>A fighter's abilities, and the buffs it has now.</summary>
public sealed partial class BattleCharacterStatsViewModel(
    IModelContainerProvider<Ability> abilities, IModelContainerProvider<Buff> buffs, IModelMultiContainerProvider cacheProvider,
    PlayerProfile player) : VisualViewModelBase
{
    [ObservableProperty] private BattleMonsterInstance? bmi;
    [ObservableProperty] private Buff? uniqueAbility;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(UniqueSkillKey))] private MonsterInstanceDetails? details;

    public ListModel<Ability> ActiveAbilities { get; } = [];
    public ListModel<Buff> PassiveAbilites { get; } = [];
    public ListModel<BuffInstance> ActiveBuffs { get; } = [];
    public string UniqueSkillKey => Details?.UniqueSkillKey ?? "";

    public void UpdateDataToMonster(BattleMonsterInstance? monster)
    {
        (Bmi, Details, UniqueAbility) = (monster, null, null);
        // Cleared before the check below, so that a missing fighter leaves an empty sheet and not
        // the entries of the previous one.
        ActiveAbilities.Clear();
        PassiveAbilites.Clear();
        ActiveBuffs.Clear();
        if (monster?.Mi is not { } instance)
            return;

        Details = new(player.Rank, instance, cacheProvider);
        var model = Details.Monster;
        // A key without a record gives null, which OfType drops, so the list may be shorter than
        // the model's.
        foreach (var ability in (model.ActiveSkills ?? []).Select(abilities.Get).OfType<Ability>())
            ActiveAbilities.Add(ability);
        foreach (var buff in (model.PassiveSkills ?? []).Select(buffs.Get).OfType<Buff>())
            PassiveAbilites.Add(buff);
        foreach (var buff in monster.Buffs.Where(IsShown))
            ActiveBuffs.Add(buff);
        // The awakening is the index: 0 takes the first unique skill, 2 the third. Beyond the end
        // there is none, and UniqueAbility stays null.
        if (model.UniqueSkills?.ElementAtOrDefault(instance.Awakening) is { } unique)
            UniqueAbility = buffs.Get(unique);
    }

    public void ShowDetailsForAbility(Ability ability, BattleSkillDetails panel) => panel.UpdateToAbility(ability, buffs);

    public void ShowDetailsForBuff(Buff buff, BattleSkillDetails panel) => panel.UpdateToBuff(buff, buffs);

    public void ShowDetailsForUniqueBuff(BattleSkillDetails panel)
    {
        if (UniqueAbility is { } unique)
            panel.UpdateToBuff(unique, buffs);
    }

    private bool IsShown(BuffInstance buff)
    {
        // Fills in the record that the next line reads, so it must come first. A buff without a
        // condition is shown unless its record hides it; one with a condition only while that is
        // met.
        buff.CacheSingleton(buffs);
        return buff.Buff is { HideIconInBattle: false } record && (string.IsNullOrEmpty(record.ShowIconCondition) || buff.ShowIconConditionMet);
    }
}
