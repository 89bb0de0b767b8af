/*
 * Plays one fighter's part in a raid: its figure is loaded into the slot and idles, then attacks,
 * takes damage or slides out as the caller asks. Initialization should be awaited first, because
 * the animations are skipped while there is no figure, though the blow's timing, sound and damage
 * digits still run. A survivor returns to idle after a hit, while a defeated fighter is left
 * frozen until the caller fades it out.
 */
using System.Globalization;
using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The place of a fighter in a raid. It stops moving once the player skips the fight.</summary>
public sealed class RaidBattleCharacterSlot : Component
{
    private const float FadeSeconds = 0.5f;
    private const float WayOut = 240;
    private const float DigitRise = 50;

    /// <summary>Width of a comma, as a share of a digit's.</summary>
    private const float CommaShare = 0.45f;

    [Authored] private string idleAnimation = "battleidle";
    [Authored] private string attackAnimation = "attack1";
    [Authored] private string hurtAnimation = "hurt";

    /// <summary>From the start of a blow until it lands.</summary>
    [Authored] private float blowSeconds = 0.5f;

    /// <summary>Direction of the attack in degrees.</summary>
    [Authored] private float heading;
    [Authored] private RectTransform skeletonParent = null!;
    [Authored] private CanvasGroup canvas = null!;
    [Authored] private Transform damageNumberParent = null!;
    [Authored] private SceneObject damageNumberTemplate = null!;
    [Authored] private ParticleSystem? hitEffect;
    [Authored] private AudioClip? hitSfx;

    /// <summary>
    /// Stays null when the template didn't load, the load was cancelled or the slot was destroyed
    /// meanwhile, so each use has to allow for null.
    /// </summary>
    private SkeletonAnimation? figure;

    /// <summary>Hides the fighter until all have been loaded.</summary>
    public bool IsShown { set => canvas.Alpha = value ? 1 : 0; }

    /// <summary>Loads the character's figure in night clothes.</summary>
    public Task InitializeAsync(Monster monster, IAssetScope assets, CancellationToken cancel) =>
        AppearAsync($"Char{monster.CharacterName}Pajama", assets, cancel);

    public Task InitializeMonsterAsync(Monster monster, IAssetScope assets, CancellationToken cancel) => AppearAsync(monster.Name, assets, cancel);

    /// <param name="land">What happens when the blow lands.</param>
    public async Task DoAttackAsync(Action land, IAudioManager audio, CancellationToken cancel)
    {
        var attack = figure?.Play(attackAnimation, mixSeconds: 0.1f);
        await Wait.Seconds(blowSeconds, cancel);
        if (hitSfx is not null)
            audio.PlayAudioUnit(hitSfx, AudioChannelType.SFX, new(), audio.GetTopScope());
        land();
        // Without a figure the attack is null, which counts as finished, so the wait can't hang.
        await Wait.Until(() => attack is not { IsComplete: false }, cancel);
        figure?.Play(idleAnimation, loops: true, mixSeconds: 0.1f);
    }

    /// <param name="remainingHp">Before this blow.</param>
    public void ShowDamage(long remainingHp, long damage, CancellationToken cancel)
    {
        hitEffect?.Stop(clear: true);
        hitEffect?.Play();
        // Each character gets its own copy: 1234 becomes five of them with a comma as separator.
        // Zero throws up none, and a negative amount loses its sign.
        foreach (var digit in damage == 0 ? "" : Math.Abs(damage).ToString("N0", CultureInfo.CurrentCulture))
            ThrowUp(digit);
        // With 50 HP left, a blow of 50 leaves 0 and defeats; a blow of 49 leaves 1, and the
        // fighter recovers.
        PlayHurtAnimation(remainingHp - damage < 1, cancel);
    }

    /// <param name="side">1 to the right, -1 to the left.</param>
    public void FadeOut(int side)
    {
        // Slide and fade share one duration and easing, so the fighter vanishes just as it stops.
        _ = Tween.MoveAnchored(skeletonParent, skeletonParent.AnchoredPosition + new System.Numerics.Vector2(side * WayOut, 0), FadeSeconds).Ease("InCubic");
        _ = Tween.Alpha(canvas, 0, FadeSeconds).Ease("InCubic");
    }

    private async Task AppearAsync(string name, IAssetScope assets, CancellationToken cancel)
    {
        var template = await assets.LoadAssetAssetAsync<SceneObject>(ChibiService.GetBattleChibi(name));
        // The slot may have been destroyed or the raid cancelled during the load, so this is
        // checked before anything is instantiated.
        if (template is null || cancel.IsCancellationRequested || IsDestroyed)
            return;
        figure = assets.InstantiatorBuild(template).SetParent(skeletonParent).Instantiate()!.GetComponentInChildren<SkeletonAnimation>();
        figure?.Player.Heading = heading;
        figure?.Play(idleAnimation, loops: true);
    }

    /// <summary>A defeated fighter freezes in the middle of the animation.</summary>
    private void PlayHurtAnimation(bool isDead, CancellationToken cancel)
    {
        if (figure?.Play(hurtAnimation, mixSeconds: 0.05f) is not { } hurt)
            return;
        // Only a survivor gets idle queued; for a defeated fighter it would follow the hurt
        // animation and undo the freeze.
        if (isDead)
            FreezeAsync(hurt, cancel).Forget();
        else
            figure.Queue(idleAnimation, loops: true, mixSeconds: 0.15f);
    }

    private static async Task FreezeAsync(FigurePlay hurt, CancellationToken cancel)
    {
        // A hurt animation of 0.8 seconds stops after 0.4, and speed 0 then holds that pose.
        await Wait.Seconds(hurt.Length / 2, cancel);
        hurt.Speed = 0;
    }

    private void ThrowUp(char digit)
    {
        var place = ObjectCopier.Copy(damageNumberTemplate, damageNumberParent);
        place.SetActive(true);
        // Group separators depend on the culture, so whatever isn't a digit is narrowed; a width
        // of 40 becomes 18 on this copy only.
        if (!char.IsAsciiDigit(digit))
            place.GetComponent<LayoutElement>()!.PreferredWidth *= CommaShare;
        var label = place.GetComponentInChildren<Label>()!;
        var group = label.GetComponent<CanvasGroup>()!;
        (label.Text, group.Alpha) = (digit.ToString(), 0);
        _ = Tween.MoveLocalY(label.Transform, label.Transform.LocalPosition.Y + DigitRise, 0.25f);
        // Fades in for 0.25 seconds, holds for 0.5, fades out for 0.25, then destroys the copy, so
        // that digits don't pile up under the parent.
        _ = Tween.Alpha(group, 1, 0.25f).Then(() => Tween.Alpha(group, 0, 0.25f).After(0.5f).Then(place.Destroy));
    }
}
