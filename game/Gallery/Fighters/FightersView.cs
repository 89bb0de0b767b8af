/*
 * Puts two teams on a battle stage and lets the user try abilities, effects, moves, speeds and
 * backgrounds on them. OpenAsync loads the stage, fills the dropdowns and then calls
 * ChooseFighters; the wired methods need that stage. Dropdown positions are used as indexes into
 * names, places and speeds, so those lists must keep the order of the options. Attack builds its
 * own results without a battle behind it: it picks an animation, an effect and the targets, and
 * works out the damage itself. The stage is a separate object that this view destroys with itself.
 */
using Autofac;
using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Two rows of fighters on the stage of battles, to try every effect on any of them, at every speed.</summary>
public sealed class FightersView : UICanvasView<FightersViewModel>
{
    private const int Rank = 40;
    /// <summary>
    /// The slot in both rows where the chosen fighter stands. Team shifts its list by this number,
    /// and Own and Foe read the same slot.
    /// </summary>
    private const int OwnPlace = 1;
    /// <summary>
    /// Zero stands for "Stand still" and needs care wherever a speed is used.
    /// </summary>
    private static readonly float[] speeds = [1, 2, 4, 0.25f, 0];

    [Authored] private Dropdown own = null!;
    [Authored] private Dropdown foe = null!;
    [Authored] private Dropdown ability = null!;
    [Authored] private Dropdown speed = null!;
    [Authored] private Dropdown place = null!;
    [Authored] private Dropdown move = null!;

    [Inject] private IModelMultiContainerProvider catalogue = null!;
    [Inject] private ModelContainerService<AbilityEffect> effects = null!;
    [Inject] private IModelContainerProvider<AnimationConfig> configs = null!;
    [Inject] private IModelContainerProvider<BattleAnimation> animations = null!;
    [Inject] private IBattleStatPresetProvider presets = null!;

    /// <summary>
    /// Stays null until OpenAsync has loaded the template.
    /// </summary>
    private BattleStage stage = null!;
    private List<string> names = [];
    private List<string> places = [];

    public override ViewTransitionType TransitionType => ViewTransitionType.None;

    public BattleStage Stage => stage;

    /// <summary>
    /// The user's own row is the right one, the foe's the left.
    /// </summary>
    private BattleCharacterSlot Own => stage.RightSlots[OwnPlace];
    private BattleCharacterSlot Foe => stage.LeftSlots[OwnPlace];

    /// <summary>Shows the chosen fighter and those that follow in the list.</summary>
    [Wired]
    public void ChooseFighters()
    {
        var (first, second) = (Team(own.Value), Team(foe.Value));
        stage.ForgetTeams();
        stage.SetTeams(first, second);
        for (var i = 0; i < BattleTeam.ACTIVE_TEAM_SIZE; i++)
        {
            Fill(stage.RightSlots[i], first.ActiveMonsters[i]!, isRight: true);
            Fill(stage.LeftSlots[i], second.ActiveMonsters[i]!, isRight: false);
        }
        // The fighter's own skills come first, then all other abilities by name, then the effects.
        // Attack reads the chosen text back, so it may be the name of an ability or of a bare
        // effect.
        var fighter = catalogue.Get<Monster>(names[own.Value])!;
        ability.SetOptions([.. fighter.ActiveSkills ?? [], .. catalogue.GetAll<Ability>().Select(static x => x.Name).Except(fighter.ActiveSkills ?? [])
            .Order(StringComparer.Ordinal), .. effects.AllModels().Select(static x => x.Name)]);
    }

    [Wired]
    public void ChoosePlace() => ShowPlaceAsync(places[place.Value]).Forget();

    [Wired]
    public void ChooseSpeed()
    {
        var now = speeds[speed.Value];
        // The stage is not given zero. At "Stand still" its speed is 1 while the slots are told 0.
        stage.BattleSpeed = now > 0 ? now : 1;
        foreach (var slot in stage.RightSlots.Concat(stage.LeftSlots))
            slot.NotifySpeedChange(now);
    }

    [Wired]
    public void Attack() => Attack(Own, Foe);

    [Wired]
    public void StrikeBack() => Attack(Foe, Own);

    [Wired]
    public void ShowMove()
    {
        // Uses the stage's speed, which is 1 even when "Stand still" is chosen.
        foreach (var slot in stage.RightSlots.Concat(stage.LeftSlots))
            slot.PlayAnimation(move.Options[move.Value], stage.BattleSpeed, ViewModel);
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        base.OnViewInitialize(userObjects);
        // Returns before the stage is there; the rest follows once the template has loaded.
        OpenAsync().Forget();
    }

    private async Task OpenAsync()
    {
        var template = await ViewModel.LoadAssetAssetAsync<SceneObject>("Battle/Stage");
        // The view may have been closed during the load. Stopping here leaves no stage behind that
        // nobody would destroy.
        if (template is null || IsDestroyed || IsExited)
            return;
        stage = ViewModel.InstantiatorBuild(template).Instantiate()!.GetComponent<BattleStage>()!;
        // Done for all slots before ChooseFighters fills them at the end.
        foreach (var slot in stage.RightSlots.Concat(stage.LeftSlots))
            slot.InitializeSlot(static _ => { }, static _ => { }, ViewModel);
        names = [.. catalogue.GetAll<Monster>().Select(static x => x.Name)];
        places = [.. Host.Part<TemplateLibrary>().Names.Where(static x => x.StartsWith("BattleBackgrounds/", StringComparison.Ordinal))
            .Order(StringComparer.Ordinal)];
        own.SetOptions(names);
        foe.SetOptions(names);
        // Set without notice, so that no listener builds teams halfway through the setup;
        // ChooseFighters does it once at the end.
        own.SetValueWithoutNotify(1);
        // Needs at least six fighters in the catalogue: of 20 names, it picks index 14.
        foe.SetValueWithoutNotify(names.Count - 6);
        // Cuts by length only for display, so "BattleBackgrounds/uibg_battle07" shows as "07". The
        // full address stays in places.
        place.SetOptions(places.Select(static x => x["BattleBackgrounds/uibg_battle".Length..]));
        speed.SetOptions(speeds.Select(static x => x > 0 ? $"×{x.ToString(System.Globalization.CultureInfo.InvariantCulture)}" : "Stand still"));
        move.SetOptions(["battleidle", "sleep", "hurt", "attack1", "attack2", "ability1_pre", "ability1", "ability1_post",
            "battleidle_win", "battleidle_lose", "fall", "sit_sw", "idle"]);
        await ShowPlaceAsync(places[0]);
        ChooseFighters();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        // Null if the view goes away before the template has loaded.
        if (stage != null)
            stage.SceneObject.Destroy();
    }

    private void Attack(BattleCharacterSlot attacker, BattleCharacterSlot target)
    {
        var chosen = ability.Options[ability.Value];
        // The user only supplies the animation and the effect. If the attacker has no effect for
        // the chosen ability, the first fighter who has one lends them, or the attacker keeps the
        // role if there is none. The attacker still makes the movement.
        var user = attacker.Bmi!.Mi!.Monster!;
        if (user.AbilityEffects?.ContainsKey(chosen) != true)
            user = catalogue.GetAll<Monster>().FirstOrDefault(x => x.AbilityEffects?.ContainsKey(chosen) == true) ?? user;
        // Without an animation of the user's own, the name decides: one that starts with "Great"
        // is Special, "Strike", "Slash" and "Blast" are Melee, and the rest are Ranged.
        var config = configs.Get(user.ActiveSkillAnimations?.GetValueOrDefault(chosen)
            ?? (chosen.StartsWith("Great", StringComparison.Ordinal) ? "Special" : chosen is "Strike" or "Slash" or "Blast" ? "Melee" : "Ranged"))!;
        // Takes the user's effect for the ability, then the chosen name if it is itself an effect,
        // and "BasicAttack" if neither fits.
        var effect = user.AbilityEffects?.GetValueOrDefault(chosen) ?? (effects.Get(chosen) is null ? "BasicAttack" : chosen);
        // A bare effect, or an ability without a targeting name, gives a null rule, and Meets then
        // returns only the target.
        var targets = Meets(attacker, target, catalogue.GetAll<Ability>().FirstOrDefault(x => x.Name == chosen) is { Targeting: { } rule }
            ? catalogue.Get<BattleTargeting>(rule) : null).ToArray();
        attacker.DoAttackMovement(animations.Get(config.BattleAnimation!), stage.BattleSpeed, ViewModel, null);
        stage.Film(config, attacker, [target]);
        stage.PlayEffects(new EffectBattlePacket(), [.. targets.Select(x =>
        {
            var fighter = x.Bmi!;
            // A quarter of the full health, negative for the three that heal: with 400 it is 100
            // or -100.
            var damage = fighter.MaxHp / (effect is "Mend" or "Bun" or "Soup" ? -4 : 4);
            // Refills a fighter whom the hit would bring to zero or below. With 400 at most and
            // 100 left, a hit of 100 starts from 400 again and leaves 300. Healing at 400 would
            // give 500 and is capped at 400.
            fighter.Hp = fighter.Hp > damage ? fighter.Hp : fighter.MaxHp;
            return new EffectEntry
            {
                target = fighter.Id,
                user = attacker.Bmi.Id,
                effect = effect,
                damage = damage,
                remainingHp = Math.Min(fighter.MaxHp, fighter.Hp - damage),
                text = "CourageName",
                icon = "BuffCourage",
            };
        })], ViewModel);
    }

    /// <summary>As the ability's own rule has it; without one it meets the other in the middle.</summary>
    private IEnumerable<BattleCharacterSlot> Meets(BattleCharacterSlot attacker, BattleCharacterSlot target, BattleTargeting? rule)
    {
        var isRight = stage.RightSlots.Contains(attacker);
        // Sides are seen from the attacker, so StrikeBack swaps them.
        var (own, foes) = isRight ? (stage.RightSlots, stage.LeftSlots) : (stage.LeftSlots, stage.RightSlots);
        var others = own.Where(x => x != attacker);
        // The first case that fits wins, so the order matters. TargetAll leaves out the attacker.
        // Several enemies are counted from the second slot on: two means slots 1 and 2. A single
        // enemy falls through to the target.
        return rule switch
        {
            { TargetAll: true } => others.Concat(foes),
            { TargetAllFriendly: true } => rule.ExcludeSelf ? others : own,
            { TargetAllEnemy: true } => foes,
            { Self: true } => [attacker],
            { FriendlyTargets: > 0 } => others.Take(rule.FriendlyTargets),
            { EnemyTargets: > 1 } => foes.Skip(1).Take(rule.EnemyTargets),
            _ => [target],
        };
    }

    private void Fill(BattleCharacterSlot slot, BattleMonsterInstance fighter, bool isRight)
    {
        // Clears the slot first, since ChooseFighters fills the same slots again on each choice.
        slot.ResetSlot();
        slot.AddMonsterToSlot(fighter, stage.BattleSpeed, ViewModel, isRight, null);
    }

    private async Task ShowPlaceAsync(string address) => stage.ShowBackground(await ViewModel.LoadAssetAssetAsync<SceneObject>(address), ViewModel);

    private BattleTeam Team(int first)
    {
        var team = new BattleTeam();
        for (var i = 0; i < BattleTeam.ACTIVE_TEAM_SIZE; i++)
        {
            // Starts one before the chosen fighter and wraps around. With 20 names and first 0,
            // place 0 gets index 19, place 1 the chosen 0 and place 2 index 1. Adding the count
            // keeps the index from going below zero.
            var instance = new MonsterInstance { ModelType = names[(first + names.Count + i - OwnPlace) % names.Count], Xp = Tables.CharXpAtLevel(30) };
            instance.CacheSingleton(catalogue.Get<Monster>(instance.ModelType));
            // Spirit rises with the place, 3 and then 5, so the fighters of a team differ in it.
            team.ActiveMonsters[i] = new(instance, null!, Rank, presets, null, 0, 0, null, 1) { Spirit = 3 + i * 2 };
        }
        return team;
    }
}

public sealed class FightersViewModel : VisualViewModelBase;
