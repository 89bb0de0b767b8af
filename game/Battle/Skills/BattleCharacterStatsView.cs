/*
 * Shows one fighter's sheet: rows of abilities, passives and current buffs, and one panel that
 * explains the chosen entry. OnViewInitialize has the view model fill its lists, then sizes each
 * grid by its count and opens the first ability. The wired handlers pass a row number, which picks
 * an entry from the matching list; Show then switches to the right panel and lets the view model
 * fill it.
 */
using System.Numerics;
using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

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

    /// <summary>
    /// Opens the sheet without waiting for it. Callers that give only the fighter get the status
    /// effects too, since the missing second object counts as false.
    /// </summary>
    public static void Show(IPopupFactory popupFactory, BattleMonsterInstance monster, bool hideStatusEffects = false) =>
        popupFactory.ShowPopupOnTopAsync<BattleCharacterStatsView>(monster, hideStatusEffects).Forget();

    public void SetActiveStatusEffectFrame(bool shown) => ActiveStatusEffectsFrameContent.SetActive(shown);

    /// <summary>
    /// The row is an index into the view model's list and must be within it; the same goes for the
    /// two handlers below.
    /// </summary>
    [Wired]
    public void DoShowDetailsForAbility(int row) => Show(abilityDetails, x => ViewModel.ShowDetailsForAbility(ViewModel.ActiveAbilities[row], x));

    [Wired]
    public void DoShowDetailsForPassive(int row) => Show(buffDetails, x => ViewModel.ShowDetailsForBuff(ViewModel.PassiveAbilites[row], x));

    /// <summary>
    /// Buff is not null here, because the view model lists only buffs whose record was found.
    /// </summary>
    [Wired]
    public void DoShowDetailsForBuff(int row) => Show(buffDetails, x => ViewModel.ShowDetailsForBuff(ViewModel.ActiveBuffs[row].Buff!, x));

    [Wired]
    public void DoShowDetailsForUniqueAbility() => Show(uniqueDetails, ViewModel.ShowDetailsForUniqueBuff);

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        // Has to come first: the counts below are those of the lists filled here.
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
        // Three entries are (984 + 24) / 3 - 24 = 312 wide, four are 228. Seven again go three
        // across, at 312, in a list 2 * 112 + 24 = 248 high. The lower limit of 1 avoids a
        // division by zero for an empty group.
        var across = count > 4 ? 3 : Math.Max(count, 1);
        list.GetComponentInChildren<GridView>()!.CellSizeRel = new Vector2((Width + Gap) / across - Gap, Height);
        list.PreferredHeight = count > 4 ? 2 * Height + Gap : Height;
        // Switches off the parent, which takes the heading along with the list.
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
