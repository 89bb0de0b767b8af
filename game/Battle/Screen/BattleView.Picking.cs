using System.Numerics;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The player's own turn: an ability, then its targets.</summary>
public sealed partial class BattleView
{
    [Authored] private List<BattleAbility> abilityButtons = [];

    /// <summary>Plays for the player from the start.</summary>
    [Authored] private bool autoOn;

    private BattleTargetSelectHandler? targetSelection;

    /// <summary>
    /// The last turn was picked by keys, and not by a button above. The first one counts as such:
    /// what was pressed while the fight loaded wasn't meant for "Auto".
    /// </summary>
    private bool picksByKeys = true;

    /// <summary>The ability whose targets the player is choosing.</summary>
    private BattleAbility? aimed;

    /// <summary>The fighter that Enter would explain. The Up key leads from the abilities to the fighters.</summary>
    private BattleCharacterSlot? LookedAt
    {
        get;
        set
        {
            field?.ShowPointer(false);
            field = value;
            value?.ShowPointer(true);
        }
    }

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
        if (ViewModel.ActiveFighter is not null && !IsRefusedByPause())
            Send(new AbilityPickedPacket { ability = Ability.PASS_ABILITY });
    }

    public void CheckAutoPlay() => Send(new ConfirmAutoPlayPacket { on = autoOn });

    private void InitializePick()
    {
        foreach (var button in abilityButtons)
            button.Initialize(Pick, AimByKey, () => (LookedAt ?? targetSelection?.Pointed) is not null, Consider, buffs);
        EndPick();
    }

    private void AskForPick(PromptAbilityPickPacket prompt)
    {
        // A fight that has just begun doesn't know yet who plays.
        if (autoOn)
        {
            Send(new AutoPlayPacket());
            return;
        }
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
        var events = Host.Part<EventSystem>();
        if (!events.ShowsFocus)
            events.PointAnew();
        // By keys, each turn begins with the first ability.
        else if (picksByKeys || events.Selected is not { } last || abilityButtons.Exists(x => x.SceneObject == last))
        {
            // Shows the ability's description again, even if the focus was on it all the time.
            if (events.Selected == abilityButtons[0].SceneObject)
                abilityButtons[0].OnSelect();
            events.Selected = abilityButtons[0].SceneObject;
        }
    }

    /// <summary>Arrow keys move among the possible targets, Enter chooses one.</summary>
    private bool AimByKey(KeyInput key)
    {
        if (!key.IsDown)
            return false;
        if (targetSelection is not { } open)
            return LookByKey(key);
        switch (key.Key)
        {
            case Key.Left: open.PointToward(-Vector2.UnitX); return true;
            case Key.Right: open.PointToward(Vector2.UnitX); return true;
            case Key.Up: open.PointToward(Vector2.UnitY); return true;
            case Key.Down: open.PointToward(-Vector2.UnitY); return true;
            case Key.Enter or Key.Space when open.Pointed is not null && !key.IsRepeat: open.ChoosePointed(); return true;
            default: return false;
        }
    }

    /// <summary>Above the last row come the buttons again, and below the first one the abilities.</summary>
    private bool LookByKey(KeyInput key)
    {
        if (LookedAt is not { } from)
        {
            LookedAt = key.Key == Key.Up && ViewModel.ActiveFighter is { } acting ? stage.SlotForMonster(acting) : null;
            return LookedAt is not null;
        }
        switch (key.Key)
        {
            case Key.Left: LookedAt = Toward(-Vector2.UnitX) ?? from; return true;
            case Key.Right: LookedAt = Toward(Vector2.UnitX) ?? from; return true;
            case Key.Up: LookedAt = Toward(Vector2.UnitY); return LookedAt is not null;
            case Key.Down when Toward(-Vector2.UnitY) is { } below: LookedAt = below; return true;
            case Key.Down: LookAway(); return true;
            case Key.Enter or Key.Space when !key.IsRepeat: from.DoInspect(); return true;
            case Key.Tab: LookedAt = null; return false;
            default: return false;
        }

        BattleCharacterSlot? Toward(Vector2 way) => BattleTargetSelectHandler.FindToward(from, way, Slots);
    }

    /// <summary>Back to the abilities. False where the player was there.</summary>
    private bool LookAway()
    {
        if (LookedAt is null)
            return false;
        LookedAt = null;
        abilityButtons.Find(static x => x is { IsConsidered: true, IsActiveAndEnabled: true })?.OnSelect();
        return true;
    }

    /// <summary>Takes back the picked ability. False while no target is being chosen.</summary>
    private bool TakeBackPick()
    {
        if (targetSelection is null)
            return false;
        targetSelection.EndTargeting();
        aimed?.ResetPosition();
        (targetSelection, aimed) = (null, null);
        ShowHint("UI/BattleChooseAbility");
        // By keys, it explains itself again.
        abilityButtons.Find(static x => x is { IsConsidered: true, IsActiveAndEnabled: true })?.OnSelect();
        return true;
    }

    /// <summary>Tells why an ability can't be used while the pointer or the focus is on it.</summary>
    private void Consider(BattleAbility? considered)
    {
        if (!ViewModel.IsPicking || ViewModel.IsPaused || targetSelection is not null)
            return;
        if (considered?.UnusableError is { } error)
            ShowHint($"Monsters/{error}", isRefusal: true);
        else if (ViewModel.IsPickRefused)
            ShowHint("UI/BattleChooseAbility");
    }

    private void Pick(BattleAbility button)
    {
        // Pressed once more, it is taken back.
        if (button == aimed && TakeBackPick())
            return;
        targetSelection?.EndTargeting();
        LookedAt = null;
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
            Use(button, targets: null);
            return;
        }
        var (own, foes) = SidesOf(fighter);
        targetSelection = new();
        targetSelection.Initialize(
            targeting, button.RecommendedTargets, targeting.ExcludeSelf ? [.. own.Where(x => !x.SlotIsMonster(fighter))] : own, foes,
            ids => Use(button, ids), fighter);
        if (button.IsByKey)
            targetSelection.PointAtBest();
        var most = targetSelection.Missing;
        targetSelection.Changed += AskForTargets;
        AskForTargets();

        void AskForTargets() =>
            ShowHint(targetSelection?.Missing is > 1 and <= 3 and var missing
                ? $"UI/BattleChooseTargets{missing}"
                : most > 1 ? "UI/BattleChooseOneMore" : "UI/BattleChooseTarget");
    }

    private (IReadOnlyList<BattleCharacterSlot> Own, IReadOnlyList<BattleCharacterSlot> Foes) SidesOf(BattleMonsterInstance fighter) =>
        stage.TeamForMonster(fighter.Id) == stage.Team1 ? (stage.RightSlots, stage.LeftSlots) : (stage.LeftSlots, stage.RightSlots);

    /// <summary>A press on a foe before any ability picks the plain attack, which waits for a second press.</summary>
    /// <returns>Whether the press asks for the foe's details instead.</returns>
    private bool MeansInspect(BattleCharacterSlot pressed)
    {
        if (targetSelection is not null)
            return false;
        if (paused || replay || !ViewModel.IsPicking)
            return paused || replay;
        if (!SidesOf(ViewModel.ActiveFighter!).Foes.Contains(pressed)
            || abilityButtons.Find(static x => x is { IsActiveAndEnabled: true, IsUsable: true, IsAimedAtOneFoe: true }) is not { } attack)
        {
            return true;
        }
        attack.DoPick();
        return false;
    }

    private void Use(BattleAbility button, List<int>? targets)
    {
        if (IsRefusedByPause())
            return;
        (targetSelection, aimed) = (null, null);
        // Until the next turn the abilities are gone, and the ring may have found another place by itself.
        picksByKeys = Host.Part<EventSystem>().ShowsFocus;
        Send(new AbilityPickedPacket { ability = button.Ability.Name, targets = targets });
    }

    /// <summary>What is chosen in a pause would be done unseen, after it.</summary>
    private bool IsRefusedByPause()
    {
        if (!paused)
            return false;
        TakeBackPick();
        foreach (var button in abilityButtons)
            button.ResetPosition();
        ShowHint("UI/BattlePaused", isRefusal: true);
        return true;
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
        LookedAt = null;
        targetSelection?.EndTargeting();
        (targetSelection, aimed) = (null, null);
        ViewModel.ActiveFighter = null;
        Host.Part<EventSystem>().PointAnew();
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

    private void ShowControls()
    {
        (ViewModel.IsPaused, ViewModel.IsAuto, ViewModel.CanPick, ViewModel.CanRewind) = (paused, autoOn, !replay, streamingReplay);
        // Light, numbers, the camera and the line of faces wait as the fighters do.
        stage.SceneObject.IsHeld = turnQueue.SceneObject.IsHeld = paused;
    }
}
