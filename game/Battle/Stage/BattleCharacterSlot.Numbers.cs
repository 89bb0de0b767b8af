/*
 * Shows the outcome of a hit, a heal or a buff at the fighter. ShowDamage stores the new health
 * and starts several things side by side: the delayed drain of the bar, the hurt move, a flash of
 * the figure and the row of digits. Notices share a single label and icon, so ShowTextIconDisplay
 * queues those that come in the same moment, and ShowNextNotice fetches the next when one has
 * faded. InitializeNumbers has to run first, because it finds the notice's label and puts the
 * first digit into the pool.
 */
using System.Collections;
using System.Numerics;
using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What rises above the fighter: damage, healing, and news about buffs.</summary>
public sealed partial class BattleCharacterSlot
{
    /// <summary>First one sees the blow, then its number, and then what it has cost.</summary>
    private const float SecondsUntilDrain = 0.2f;
    private const float DrainSeconds = 0.3f;

    /// <summary>Of a whole team, healed once or twice a second, the screen mustn't flicker.</summary>
    private const float HealFlash = 1 / 3f;

    private static readonly Color hurtColor = new(1, 0.3647f, 0);
    private static readonly Color healColor = new(0.54509f, 1, 0.83529f);

    [Authored] private Label damageNumberTemplate = null!;
    [Authored] private CanvasGroup textIconDisplayGroup = null!;
    [Authored] private BattleBuffIcon iconDisplay = null!;

    /// <summary>
    /// Holds no speed or asset scope: a waiting notice is shown with those of the notice before it.
    /// </summary>
    private readonly record struct Notice(string? Icon, string? Text, bool IsDebuff);

    /// <summary>
    /// The template itself is the first entry; labels that a shorter number doesn't need are hidden
    /// and kept.
    /// </summary>
    private readonly List<Label> damageNumbersPool = [];
    private readonly List<Notice> queuedTextIcons = [];
    private Label notice = null!;
    private Tween? drain;
    /// <summary>
    /// ShowHealth compares this with the fighter's health, to let a drain run on that already leads
    /// there.
    /// </summary>
    private long drainsTo;
    /// <summary>
    /// What the bar shows right now, also halfway through a drain. If a drain from 100 to 60 is cut
    /// off at 80 by a hit that leaves 40, the next one runs from 80 to 40 without a jump.
    /// </summary>
    private float shownPoints;
    private Vector3 noticePlace;
    private bool showingTextIcon;

    /// <param name="damage">Negative for a heal.</param>
    public void ShowDamage(long damage, long remainingHp, bool noHurtReaction, float battleSpeed, IAssetScope assetScope)
    {
        if (Bmi is not { } fighter)
            return;
        fighter.Hp = remainingHp;
        drain?.Cancel();
        drainsTo = remainingHp;
        drain = Tween.Value(healthBar.SceneObject, shownPoints, remainingHp, DrainSeconds / battleSpeed, ShowPoints)
            .After(SecondsUntilDrain / battleSpeed).Ease("OutSine");
        // A deadly blow plays the hurt move even for effects that ask for no reaction, since
        // PrepareDeath needs that move to freeze the fighter in it.
        if (damage > 0 && (!noHurtReaction || remainingHp < 1))
        {
            var hurt = PlayAnimation("hurt", battleSpeed, assetScope);
            if (remainingHp < 1)
                StartRoutine(PrepareDeath(hurt, battleSpeed));
        }
        if (damage != 0 && skeleton is { } struck)
        {
            // The alpha falls with the square of x: at x = 0.5 a hit still has a quarter of its
            // white, and a heal a twelfth of its colour.
            var flash = damage > 0 ? Color.White : healColor.WithAlpha(HealFlash);
            Tween.Value(struck.SceneObject, 1, 0, 0.22f / battleSpeed, x => struck.Player.Flash = flash with { A = flash.A * x * x }).Ease("OutSine");
        }
        ShowNumber(Math.Abs(damage), damage > 0 ? hurtColor : damage < 0 ? healColor : Color.White, battleSpeed);
    }

    public void ShowTextIconDisplay(EffectEntry entry, float battleSpeed, IAssetScope assetScope, LocalizationService localization) =>
        ShowTextIconDisplay(entry.icon, entry.text, entry.isDebuffIcon, battleSpeed, assetScope, localization);

    /// <summary>Several in one moment are shown one after another.</summary>
    public void ShowTextIconDisplay(string? icon, string? text, bool isDebuff, float battleSpeed, IAssetScope assetScope, LocalizationService localization)
    {
        if (showingTextIcon)
        {
            queuedTextIcons.Add(new(icon, text, isDebuff));
            return;
        }
        showingTextIcon = true;
        textIconDisplayGroup.Alpha = 0;
        notice.SceneObject.SetActive(!string.IsNullOrEmpty(text));
        notice.Text = string.IsNullOrEmpty(text) ? "" : localization.GetLocalizedString(text, "Monsters") ?? text;
        iconDisplay.Hide();
        if (!string.IsNullOrEmpty(icon))
            iconDisplay.UpdateToIcon(icon, isDebuff, assetScope);

        var group = textIconDisplayGroup.SceneObject;
        Tween.CancelAll(group);
        group.Transform.LocalPosition = noticePlace;
        // It rises by 50 units, then fades. The value starts at 2 and is cut to 1, so the notice
        // stays fully visible until the value has fallen below 1.
        Tween.MoveLocalY(group.Transform, noticePlace.Y + 0.5f * Unit, 0.5f / battleSpeed).Ease("OutCubic").Then(() =>
            Tween.Value(group, 2, 0, 0.5f / battleSpeed, x => textIconDisplayGroup.Alpha = Math.Min(1, x)).Then(() =>
            {
                group.Transform.LocalPosition = noticePlace;
                ShowNextNotice(battleSpeed, assetScope, localization);
            }));
        // The flag falls as soon as the notice begins to appear. A call before that is queued; a
        // later one takes the place of the visible notice, and the queue goes on when that one has
        // ended.
        Tween.Value(group, 0, 1, 0.25f / battleSpeed, x =>
        {
            textIconDisplayGroup.Alpha = x;
            if (x > 0)
                showingTextIcon = false;
        });
    }

    private void ShowNextNotice(float battleSpeed, IAssetScope assetScope, LocalizationService localization)
    {
        if (queuedTextIcons.Count == 0)
            return;
        var next = queuedTextIcons[0];
        queuedTextIcons.RemoveAt(0);
        ShowTextIconDisplay(next.Icon, next.Text, next.IsDebuff, battleSpeed, assetScope, localization);
    }

    private void StopNotices()
    {
        queuedTextIcons.Clear();
        showingTextIcon = false;
    }

    private void InitializeNumbers()
    {
        // InitializeSlot may be called again: the template must not enter the pool twice, and
        // noticePlace must not be read while a notice is rising.
        if (damageNumbersPool.Count > 0)
            return;
        damageNumbersPool.Add(damageNumberTemplate);
        damageNumberTemplate.SceneObject.SetActive(false);
        notice = textIconDisplayGroup.GetComponentInChildren<Label>()!;
        noticePlace = textIconDisplayGroup.Transform.LocalPosition;
        textIconDisplayGroup.Alpha = 0;
    }

    private void PlaceNumbers(float top)
    {
        var row = damageNumberTemplate.Transform.Parent!;
        row.LocalPosition = row.LocalPosition with { Y = top };
    }

    private void ShowNumber(long number, Color color, float battleSpeed)
    {
        // The largest long has 19 digits, so 20 places are enough. For 0 no digit is written, and
        // the loop at the end hides the whole row.
        Span<char> digits = stackalloc char[20];
        var count = 0;
        if (number > 0)
            number.TryFormat(digits, out count, default, System.Globalization.CultureInfo.InvariantCulture);
        var width = damageNumberTemplate.SceneObject.Rect.Rect.Width;
        for (var i = 0; i < count; i++)
        {
            if (i == damageNumbersPool.Count)
                damageNumbersPool.Add(ObjectCopier.Copy(damageNumberTemplate.SceneObject, damageNumberTemplate.Transform.Parent).GetComponent<Label>()!);
            // Centres the row: three digits stand at -width, 0 and width, two at half a width to
            // either side.
            ShowDigit(damageNumbersPool[i], digits[i] - '0', (i - (count - 1) / 2f) * width, color, battleSpeed);
        }
        for (var i = count; i < damageNumbersPool.Count; i++)
            damageNumbersPool[i].SceneObject.SetActive(false);
    }

    private static void ShowDigit(Label label, int digit, float x, Color color, float battleSpeed)
    {
        var item = label.SceneObject;
        // An earlier run ends by hiding the label, which would cut the new digit short.
        Tween.CancelAll(item);
        label.Text = digit switch { 0 => "0", 1 => "1", 2 => "2", 3 => "3", 4 => "4", 5 => "5", 6 => "6", 7 => "7", 8 => "8", _ => "9" };
        item.Transform.LocalPosition = new(x, 0, 0);
        label.Color = color with { A = 0 };
        item.SetActive(true);
        var seconds = 0.25f / battleSpeed;
        Tween.MoveLocalY(item.Transform, 0.5f * Unit, seconds).Ease("OutBack");
        Tween.Alpha(label, 1, seconds).Then(() => Tween.Alpha(label, 0, seconds).After(0.5f / battleSpeed).Then(() => item.SetActive(false)));
    }

    /// <summary>Stays in the middle of its last pain until it is taken away.</summary>
    private IEnumerator PrepareDeath(FigurePlay? hurt, float battleSpeed)
    {
        if (hurt is null)
            yield break;
        foreach (var objects in passiveEffects.Values)
            Destroy(objects);
        passiveEffects.Clear();
        yield return Pause.Seconds(hurt.Length / 2 / battleSpeed);
        // A move at speed 0 doesn't reach its end, so Interrupt must report it as finished here,
        // unless another move has already taken its place.
        hurt.Speed = 0;
        if (currentAnimation == hurt)
            Interrupt();
    }
}
