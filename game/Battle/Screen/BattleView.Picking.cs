using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The player's own turn: an ability, then whom it meets.</summary>
public sealed partial class BattleView
{
    [Authored] private List<BattleAbility> abilityButtons = [];

    /// <summary>Plays for the player from the start.</summary>
    [Authored] private bool autoOn;

    private BattleTargetSelectHandler? targetSelection;

    /// <summary>For which the player is choosing somebody.</summary>
    private BattleAbility? aimed;

    /// <summary>From now on the computer plays for the player, or from the next turn on the player again.</summary>
    [Wired]
    public void DoToggleAuto()
    {
        autoOn = !autoOn;
        ShowControls();
        if (!autoOn)
            return;
        EndPick();
        Send(new AutoPlayPacket());
    }

    /// <summary>Lets the others go first.</summary>
    [Wired]
    public void DoPass()
    {
        if (ViewModel.ActiveFighter is not null)
            Send(new AbilityPickedPacket { ability = Ability.PASS_ABILITY });
    }

    public void CheckAutoPlay() => Send(new ConfirmAutoPlayPacket { on = autoOn });

    private void InitializePick()
    {
        foreach (var button in abilityButtons)
            button.Initialize(Pick, buffs);
        EndPick();
    }

    private void AskForPick(PromptAbilityPickPacket prompt)
    {
        var fighter = stage.Monsters.GetValueOrDefault(prompt.bmi) ?? throw new KeyNotFoundException($"Nobody has been told of fighter {prompt.bmi}.");
        var skills = fighter.Mi?.Monster?.ActiveSkills ?? [];
        if (skills.Count > abilityButtons.Count)
            Log.Error($"{fighter.Mi!.ModelType} has {skills.Count} abilities, and the screen {abilityButtons.Count} buttons.");
        for (var i = 0; i < abilityButtons.Count; i++)
        {
            var ability = i < skills.Count ? abilities.Get(skills[i]) : null;
            abilityButtons[i].SceneObject.SetActive(ability is not null);
            if (ability is null)
                continue;
            abilityButtons[i].SetToAbility(
                ability, fighter, prompt.recommended.GetValueOrDefault(ability.Name), prompt.unusable.GetValueOrDefault(ability.Name),
                prompt.tuCosts.GetValueOrDefault(ability.Name, ability.TUCost), ability.Targeting is null ? null : targetings.Get(ability.Targeting));
        }
        ViewModel.ActiveFighter = fighter;
        ShowHint("UI/BattleChooseAbility");
    }

    /// <summary>Enter once more on the same ability aims it at whom it suits best.</summary>
    private void Pick(BattleAbility button)
    {
        if (button.IsByKey && button == aimed && targetSelection is { } open)
        {
            open.ChooseBest();
            return;
        }
        targetSelection?.EndTargeting();
        (targetSelection, aimed) = (null, button);
        foreach (var other in abilityButtons.Where(x => x != button))
            other.ResetPosition();
        if (button.UnusableError is { } error)
        {
            button.ResetPosition();
            ShowHint($"Monsters/{error}", isRefusal: true);
            return;
        }

        var (ability, fighter) = (button.Ability, button.Bmi);
        if (ability.Targeting is null || targetings.Get(ability.Targeting) is not { ShowTargeting: true } targeting)
        {
            Send(new AbilityPickedPacket { ability = ability.Name });
            return;
        }
        ShowHint("UI/BattleChooseTarget");
        var isRight = stage.TeamForMonster(fighter.Id) == stage.Team1;
        var (own, foes) = isRight ? (stage.RightSlots, stage.LeftSlots) : (stage.LeftSlots, stage.RightSlots);
        targetSelection = new();
        targetSelection.Initialize(
            targeting, button.RecommendedTargets, targeting.ExcludeSelf ? [.. own.Where(x => !x.SlotIsMonster(fighter))] : own, foes,
            ids => Send(new AbilityPickedPacket { ability = ability.Name, targets = ids }), fighter);
    }

    /// <summary>The question is still open.</summary>
    private void RefusePick(AbilityPickError error)
    {
        foreach (var button in abilityButtons)
            button.ResetPosition();
        ShowHint($"Monsters/{error.key}", isRefusal: true);
    }

    private void ShowHint(string key, bool isRefusal = false) => (ViewModel.PickHint, ViewModel.IsPickRefused) = (key, isRefusal);

    private void EndPick()
    {
        targetSelection?.EndTargeting();
        (targetSelection, aimed) = (null, null);
        ViewModel.ActiveFighter = null;
    }

    private void Send(ClientBattlePacket packet)
    {
        try
        {
            SentUserInputToBattle(packet);
        }
        catch (Exception e)
        {
            GiveUp(e);
        }
    }

    private void ShowControls() => (ViewModel.IsPaused, ViewModel.IsAuto, ViewModel.CanPick) = (paused, autoOn, !replay);
}
