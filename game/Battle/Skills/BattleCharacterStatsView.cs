using System.Numerics;
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A fighter's abilities, and the buffs it has now.</summary>
public sealed partial class BattleCharacterStatsViewModel(
    IModelContainerProvider<Ability> abilities, IModelContainerProvider<Buff> buffs, IModelMultiContainerProvider cacheProvider, PlayerProfile player) : VisualViewModelBase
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
        ActiveAbilities.Clear();
        PassiveAbilites.Clear();
        ActiveBuffs.Clear();
        if (monster?.Mi is not { } instance)
            return;

        Details = new(player.Rank, instance, cacheProvider);
        var model = Details.Monster;
        foreach (var ability in (model.ActiveSkills ?? []).Select(abilities.Get).OfType<Ability>())
            ActiveAbilities.Add(ability);
        foreach (var buff in (model.PassiveSkills ?? []).Select(buffs.Get).OfType<Buff>())
            PassiveAbilites.Add(buff);
        foreach (var buff in monster.Buffs.Where(IsShown))
            ActiveBuffs.Add(buff);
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
        buff.CacheSingleton(buffs);
        return buff.Buff is { HideIconInBattle: false } record && (string.IsNullOrEmpty(record.ShowIconCondition) || buff.ShowIconConditionMet);
    }
}

/// <remarks>User objects: who it is, and whether to leave out what is upon him.</remarks>
public sealed class BattleCharacterStatsView : UICanvasComponentView<BattleCharacterStatsViewModel>
{
    [Authored] private BattleSkillDetails abilityDetails = null!;
    [Authored] private BattleSkillDetails buffDetails = null!;
    [Authored] private BattleSkillDetails uniqueDetails = null!;
    [Authored] private SceneObject ActiveStatusEffectsFrameContent = null!;
    [Authored] private LayoutElement abilityRows = null!;
    [Authored] private LayoutElement passiveRows = null!;
    [Authored] private LayoutElement effectRows = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(IPopupFactory popupFactory, BattleMonsterInstance monster, bool hideStatusEffects = false) =>
        popupFactory.ShowPopupOnTopAsync<BattleCharacterStatsView>(monster, hideStatusEffects).Forget();

    public void SetActiveStatusEffectFrame(bool shown) => ActiveStatusEffectsFrameContent.SetActive(shown);

    [Wired]
    public void DoShowDetailsForAbility(int row) => Show(abilityDetails, x => ViewModel.ShowDetailsForAbility(ViewModel.ActiveAbilities[row], x));

    [Wired]
    public void DoShowDetailsForPassive(int row) => Show(buffDetails, x => ViewModel.ShowDetailsForBuff(ViewModel.PassiveAbilites[row], x));

    [Wired]
    public void DoShowDetailsForBuff(int row) => Show(buffDetails, x => ViewModel.ShowDetailsForBuff(ViewModel.ActiveBuffs[row].Buff!, x));

    [Wired]
    public void DoShowDetailsForUniqueAbility() => Show(uniqueDetails, ViewModel.ShowDetailsForUniqueBuff);

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.UpdateDataToMonster(GetUserObjectOrDefault<BattleMonsterInstance>(userObjects, 0));
        Fit(abilityRows, ViewModel.ActiveAbilities.Count);
        Fit(passiveRows, ViewModel.PassiveAbilites.Count);
        Fit(effectRows, ViewModel.ActiveBuffs.Count);
        if (GetUserObjectOrDefault<bool>(userObjects, 1))
            SetActiveStatusEffectFrame(false);
        if (ViewModel.ActiveAbilities.Count > 0)
            DoShowDetailsForAbility(0);
    }

    /// <summary>Up to four share a line; of more, two lines are visible at once. Empty groups have no heading.</summary>
    private static void Fit(LayoutElement list, int count)
    {
        const float Width = 984, Height = 112, Gap = 24;
        var across = count > 4 ? 3 : Math.Max(count, 1);
        list.GetComponentInChildren<GridView>()!.CellSizeRel = new Vector2((Width + Gap) / across - Gap, Height);
        list.PreferredHeight = count > 4 ? 2 * Height + Gap : Height;
        list.Transform.Parent!.SceneObject.SetActive(count > 0);
    }

    /// <summary>The three panels share one place.</summary>
    private void Show(BattleSkillDetails shown, Action<BattleSkillDetails> fill)
    {
        foreach (var panel in new[] { abilityDetails, buffDetails, uniqueDetails })
            panel.SceneObject.SetActive(panel == shown);
        fill(shown);
    }
}
