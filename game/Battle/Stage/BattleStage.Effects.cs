/*
 * Turns the entries of a battle packet into light, pictures, numbers and shaking. PlayEffects
 * finds the AbilityEffect of each entry, starts a ProcessAbilityEffect routine for it and raises
 * the packet's delay without waiting for any of them. Each routine goes step by step through
 * parallel lists, in which the same index means the same moment, and passes the work on to the
 * slots, the camera or ShowTemplate. Entries of one call share a ShownOnce set, while the tint and
 * the counter for effects in the middle belong to the whole stage. Delays in a packet are for
 * speed 1; the pauses here are divided by BattleSpeed.
 */
using System.Collections;
using System.Numerics;
using System.Text.Json;
using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows what abilities do: every entry of a packet is a small script of light, numbers and trembling.</summary>
public sealed partial class BattleStage
{
    private const float BG_TINT_FADE_SECONDS = 0.3f;

    /// <summary>The first hit of a volley waits for its great picture. The further ones have none, and wait no longer than this.</summary>
    private const float LongestWaitOfFurtherHits = 0.3f;

    private const string GuardTemplate = "BattleEffects/StepIn";
    private const float BeforeFriend = 90;
    private const float BesideFriend = 60;

    /// <summary>For what has no look of its own: number and notice, at once.</summary>
    private static readonly AbilityEffect plain = new() { Delays = [0], DoDamage = [true], ShowTextIcon = [true], NoHurtReaction = true };

    [Authored] private Transform centerEffectPosition = null!;
    [Authored] private Transform team1CenterEffectPosition = null!;
    [Authored] private Transform team2CenterEffectPosition = null!;

    [Inject] private IModelContainerProvider<AbilityEffect> abilityEffects = null!;
    [Inject] private IAudioManager audio = null!;
    [Inject] private LocalizationService localization = null!;
    [Inject] private ChibiService chibis = null!;

    /// <summary>
    /// Only one tint runs at a time, as all of them colour the same image; null when none is
    /// running.
    /// </summary>
    private Routine? backgroundTintRoutine;

    /// <summary>Seconds until the place has its own light again.</summary>
    private float tintLeft;
    /// <summary>
    /// Counts the effects in the middle, so that a load can tell whether a newer one was asked for
    /// meanwhile.
    /// </summary>
    private int positionalEffect;

    /// <summary>What the entries of one packet show only once: at the user and in the middle, and at each target.</summary>
    private sealed class ShownOnce : HashSet<(AbilityEffectPosition Position, AbilityEffect Effect, string Template, int Step, int Target)>;

    /// <summary>More hits of the same ability will come: until then, the place stays in its light.</summary>
    public bool KeepsLight { get; set; }

    /// <summary>Returns at once. The packet's delay grows to the longest effect.</summary>
    /// <param name="goesOn">A further hit of a volley.</param>
    public void PlayEffects(
        RemoteBattlePacket source, IReadOnlyList<EffectEntry> effects, IAssetScope assetScope, BattleCameraShakeSettings? shake = null, bool goesOn = false)
    {
        // For a first hit the limit is so high that it changes nothing; only further hits have
        // their delays cut.
        var longestWait = goesOn ? LongestWaitOfFurtherHits : float.MaxValue;
        var shown = new ShownOnce();
        // In the order in which they first appear, which decides how long each target waits.
        var targets = new List<int>();
        foreach (var entry in effects)
        {
            if (entry is null)
            {
                Log.Error($"EffectEntry not found: {JsonSerializer.Serialize(entry)}");
                continue;
            }
            var effect = FindEffect(entry);
            if (!targets.Contains(entry.target))
                targets.Add(entry.target);
            // With an interval of 0.2, entries for the targets 7, 9 and 7 wait 0, 0.2 and 0
            // seconds: a second entry for the same target comes together with its first.
            var wait = effect.TargetInterval * targets.IndexOf(entry.target);
            StartRoutine(ProcessAbilityEffect(entry, effect, wait, shake ?? defaultCameraShakeSettings, shown, longestWait, assetScope));
            // The routines run side by side, so the longest counts and not the sum. A delay that
            // is already longer stays.
            source.delay = Math.Max(source.delay, wait + effect.EffectLength(longestWait));
        }
    }

    /// <summary>Shows which fighter takes a hit, and for which friend.</summary>
    public void ShowGuard(MonsterAttackPacket source, BattleCharacterSlot guard, BattleCharacterSlot friend, IAssetScope assetScope)
    {
        var isOwn = rightSlots.Contains(guard);
        // The way from the guard to the friend. The guard stops 60 short of it sideways and 90
        // towards the other team: with a friend 200 to the right, an own guard moves by (140, 90).
        // If both have the same X, the sign is 0 and the guard stands straight before the friend.
        var way = friend.SceneObject.Rect.AnchoredPosition - guard.SceneObject.Rect.AnchoredPosition;
        guard.StepIn(friend, way + new Vector2(-Math.Sign(way.X) * BesideFriend, isOwn ? BeforeFriend : -BeforeFriend), BattleSpeed);
        // Fighters further up are further away, and are drawn behind the others.
        if (isOwn)
            guard.Transform.SetAsFirstSibling();
        else
            guard.Transform.SetAsLastSibling();
        guard.ShowEffectAsync(GuardTemplate, BattleSpeed, !isOwn, 0, assetScope, audio, null).Forget();
        // The notice is shown at normal speed however fast the battle runs.
        guard.ShowTextIconDisplay(null, "StepsIn", false, 1, assetScope, localization);
        // At speed 1 this is 0.2 seconds there, 0.85 of standing and 0.2 back, so 1.25 in all.
        source.delay = Math.Max(source.delay, BattleCharacterSlot.StepInLength);
    }

    /// <summary>Shown at normal speed however fast the battle runs, as the guard's notice is.</summary>
    public void ShowMiss(int fighter, IAssetScope assetScope) =>
        SlotForMonster(fighter)?.ShowTextIconDisplay(null, "Missed", false, 1, assetScope, localization);

    /// <summary>
    /// Gives an effect in every case, so callers need no check. An entry without a name is normal
    /// and stays silent; an unknown name is logged.
    /// </summary>
    private AbilityEffect FindEffect(EffectEntry entry)
    {
        if (string.IsNullOrEmpty(entry.effect))
            return plain;
        if (abilityEffects.Get(entry.effect) is { } known)
            return known;
        Log.Error($"No ability effect is called '{entry.effect}': only its number is shown.");
        return plain;
    }

    /// <summary>
    /// Null when no slot holds this fighter.
    /// </summary>
    private Vector3? PlaceOf(int fighter) => SlotForMonster(fighter)?.CenterMonsterTransform.Position;

    private IEnumerator ProcessAbilityEffect(
        EffectEntry entry, AbilityEffect effect, float wait, BattleCameraShakeSettings shake, ShownOnce shown, float longestWait, IAssetScope assetScope)
    {
        // Only a further hit can get here, since a first one has no real limit. It starts no tint
        // of its own but prolongs the one that is running, so the light doesn't flicker from hit
        // to hit.
        if (effect.TintBgDuration > longestWait)
        {
            tintLeft = Math.Max(tintLeft, effect.EffectLength(longestWait) / BattleSpeed);
        }
        else if (effect.TintBgDuration > 0 && Background is { } background)
        {
            // The old routine must stop first, or two of them would write different colours to the
            // same image.
            backgroundTintRoutine?.Stop();
            var color = StoryColors.TryParse(effect.TintBgColor, out var parsed) ? parsed : Color.Black;
            backgroundTintRoutine = StartRoutine(DoBackgroundTint(background.Tint, color, effect.TintBgDelay, effect.TintBgDuration, BattleSpeed));
        }
        if (wait > 0)
            yield return Pause.Seconds(wait / BattleSpeed);
        // Goes on until a step finds nothing to do in any list. With Delays [0.2] and DoDamage
        // [false, true], step 0 waits, step 1 does the damage and step 2 ends it. An idle step in
        // between ends it as well, whatever the later ones hold.
        for (var i = 0; ; i++)
        {
            var isActive = false;
            if (At(effect.Delays, i) is > 0 and var delay)
            {
                isActive = true;
                yield return Pause.Seconds(Math.Min(delay, longestWait) / BattleSpeed);
            }
            // Looked up anew in each step, because the fighter may have left its slot during a
            // pause.
            var target = SlotForMonster(entry.target);
            // An empty address shows nothing but still counts as a step, so it can bridge a gap
            // before later ones.
            if (i < effect.Templates?.Count)
            {
                isActive = true;
                if (!string.IsNullOrEmpty(effect.Templates[i]))
                    ShowTemplate(entry, effect, i, target, shown, assetScope);
            }
            if (At(effect.DoDamage, i))
            {
                isActive = true;
                DoDamage(entry, effect, target, shake, assetScope);
            }
            if (At(effect.ShowTextIcon, i) && (!string.IsNullOrEmpty(entry.text) || !string.IsNullOrEmpty(entry.icon)))
            {
                isActive = true;
                target?.ShowTextIconDisplay(entry, BattleSpeed, assetScope, localization);
            }
            // The effect sets only how long it shakes; strength and curve come from the stage's
            // defaults, not from the shake given to PlayEffects, which is for damage.
            if (At(effect.AddShake, i) is > 0 and var seconds)
            {
                isActive = true;
                battleCameraController.DoShake(new()
                {
                    shakeStrength = defaultCameraShakeSettings.shakeStrength,
                    tweenCurve = defaultCameraShakeSettings.tweenCurve,
                    shakeDuration = seconds,
                }, BattleSpeed);
            }
            if (At(effect.ShowHurtReaction, i))
            {
                isActive = true;
                target?.PlayAnimation("hurt", BattleSpeed, assetScope);
            }
            if (!isActive)
                yield break;
        }

        // Past the end of a list, or without one, this gives 0 or false, so the lists may differ
        // in length.
        static T? At<T>(List<T>? steps, int index) => steps is not null && index < steps.Count ? steps[index] : default;
    }

    private void DoDamage(EffectEntry entry, AbilityEffect effect, BattleCharacterSlot? target, BattleCameraShakeSettings shake, IAssetScope assetScope)
    {
        target?.ShowDamage(entry.damage, entry.remainingHp, effect.NoHurtReaction, BattleSpeed, assetScope);
        if (!effect.NoHitReactionShake)
            battleCameraController.DoShake(shake, BattleSpeed);
        // Only fighters with a character name have a voice here. Others may speak at the same
        // time, since a blow can hit several.
        if (!effect.NoHurtReaction && target?.Bmi?.Mi?.Monster is { CharacterName.Length: > 0 } person)
            chibis.PlayRandomVoiceForTimingAsync(person.SystemVoiceName!, ChibiVoiceTiming.BattleHurt, assetScope, stopExistingVoices: false).Forget();
    }

    private void ShowTemplate(EffectEntry entry, AbilityEffect effect, int step, BattleCharacterSlot? target, ShownOnce shown, IAssetScope assetScope)
    {
        var address = effect.Templates![step];
        // A step without a position of its own is shown at the target.
        var position = effect.EffectPosition is { } positions && step < positions.Count ? positions[step] : AbilityEffectPosition.AllTargets;
        var mayFlip = effect.NoFlipEffect is not { } flips || step >= flips.Count || flips[step];
        var (userIsFirst, targetIsFirst) = (IsInTeam1(entry.user), IsInTeam1(entry.target));
        // These belong to the whole packet, so their key has target 0: with three targets, an
        // effect at the centre appears once, but one at the targets three times.
        var isForAll = position is AbilityEffectPosition.User or AbilityEffectPosition.Center
            or AbilityEffectPosition.AllyCenter or AbilityEffectPosition.EnemyCenter;
        // An ability that both hits and weakens reports the same target twice.
        if (!shown.Add((position, effect, address, step, isForAll ? 0 : entry.target)))
            return;

        switch (position)
        {
            case AbilityEffectPosition.User:
                Show(SlotForMonster(entry.user), userIsFirst);
                break;
            case AbilityEffectPosition.Enemy:
                // Targets on the user's own side are left out here, and those on the other side
                // under Friendly, so one ability can look different for friend and foe.
                if (userIsFirst != targetIsFirst)
                    Show(target, !userIsFirst);
                break;
            case AbilityEffectPosition.Friendly:
                if (userIsFirst == targetIsFirst)
                    Show(target, userIsFirst);
                break;
            case AbilityEffectPosition.Center or AbilityEffectPosition.AllyCenter or AbilityEffectPosition.EnemyCenter:
                ShowEffectAtPositionAsync(address, userIsFirst, position, mayFlip, assetScope, PlaceOf(entry.user)).Forget();
                break;
            default:
                Show(target, targetIsFirst);
                break;
        }

        // The flip depends on the side where the effect appears, and mayFlip can forbid it.
        // Nothing happens if the fighter has no slot.
        void Show(BattleCharacterSlot? slot, bool flip)
        {
            var offset = effect.SortOrderOffsets is { } offsets && step < offsets.Count ? offsets[step] : 0;
            slot?.ShowEffectAsync(address, BattleSpeed, flip && mayFlip, offset, assetScope, audio, PlaceOf(entry.user)).Forget();
        }
    }

    /// <summary>Of several that still load, only the newest appears.</summary>
    private async Task ShowEffectAtPositionAsync(
        string address, bool userIsFirst, AbilityEffectPosition position, bool mayFlip, IAssetScope assetScope, Vector3? user)
    {
        var order = ++positionalEffect;
        var template = await assetScope.LoadAssetAssetAsync<SceneObject>(address);
        if (template is null || this == null || order != positionalEffect)
            return;
        // Ally and enemy are meant as seen by the user: for a user of team 1, the enemy's centre
        // is that of team 2.
        var anchor = position switch
        {
            AbilityEffectPosition.EnemyCenter => userIsFirst ? team2CenterEffectPosition : team1CenterEffectPosition,
            AbilityEffectPosition.AllyCenter => userIsFirst ? team1CenterEffectPosition : team2CenterEffectPosition,
            _ => centerEffectPosition,
        };
        // The common centre has no side, so there the user's team decides; otherwise it is the
        // place that counts, and only team 2's is flipped.
        var flip = mayFlip && (anchor == team2CenterEffectPosition || position == AbilityEffectPosition.Center && !userIsFirst);
        FightEffects.Play(assetScope.InstantiatorBuild(template).SetParent(anchor).Instantiate()!, BattleSpeed, flip, audio, user);
    }

    private IEnumerator DoBackgroundTint(Image tint, Color color, float delay, float duration, float speed)
    {
        // The image is made clear before it is switched on, or the last colour would flash up.
        tint.Color = Color.Clear;
        yield return Pause.Seconds(delay / speed);
        tint.SceneObject.SetActive(true);
        for (var t = 0f; t < 1;)
        {
            // A tint shorter than the fade comes in faster: one of 0.2 seconds is at full colour
            // after 0.2 instead of 0.3. The clamp below catches the last step, which may go beyond
            // 1.
            t += SceneObject.Delta / Math.Min(BG_TINT_FADE_SECONDS / speed, duration / speed);
            tint.Color = Color.Lerp(Color.Clear, color, Math.Clamp(t, 0, 1));
            yield return null;
        }
        // The count is kept in a field so that further hits can prolong it. A duration of 1 gives
        // 0.3 seconds of fading in and 0.7 of full light, with the fading out on top. While
        // KeepsLight is set, the light stays even when the time is used up.
        for (tintLeft = (duration - BG_TINT_FADE_SECONDS) / speed; tintLeft > 0 || KeepsLight; tintLeft -= SceneObject.Delta)
            yield return null;
        for (var t = 1f; t > 0;)
        {
            t -= SceneObject.Delta / (BG_TINT_FADE_SECONDS / speed);
            tint.Color = Color.Lerp(Color.Clear, color, Math.Clamp(t, 0, 1));
            yield return null;
        }
        // Switched off only after the colour has faded to clear, so nothing is seen to vanish.
        tint.SceneObject.SetActive(false);
        backgroundTintRoutine = null;
    }
}
