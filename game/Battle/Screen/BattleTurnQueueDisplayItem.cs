/*
 * Shows one fighter's portrait in the turn queue, or waits unused. The display sets the fighter
 * with UpdateToMonster before it moves or fades the item. currentIndex keeps the last place, which
 * decides between sliding and appearing at once. Moves and fades have to call their onComplete, as
 * the display counts them.
 */
using System.Numerics;
using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

public sealed class BattleTurnQueueDisplayItem : ObservableComponent
{
    /// <summary>
    /// Divided by the battle speed, for fades too: a speed of 2 makes it 0.25.
    /// </summary>
    private const float MoveSeconds = 0.5f;
    private const float ArcHeight = 100;

    /// <summary>Makes the next fighter's portrait larger.</summary>
    private const float FirstScale = 1.15f;

    [Authored] private Graphic borderImage = null!;
    [Authored] private Graphic? tuCounterImage;
    [Authored] private CanvasGroup canvas = null!;

    /// <summary>-1 without a place.</summary>
    private int currentIndex = -1;
    private Tween? move;

    public BattleTurnQueueDisplayItemData? Data
    {
        get;
        private set => SetProperty(ref field, value);
    }

    public bool IsFree => Data?.Bmi is null;

    public void MoveToIndex(BattleTurnQueueDisplay display, int index, bool jumped, Action onComplete, float battleSpeed)
    {
        SceneObject.Transform.SiblingIndex = Math.Max(0, display.Places - 1 - index);
        var (width, own) = (display.SceneObject.Rect.Rect.Width, SceneObject.Rect.Rect.Width);
        var at = Transform.LocalPosition;
        // Places run from right to left, with 0 in the middle of the display. At a width of 500
        // with 5 places and an own width of 80, index 0 lies at 190 and index 1 at 90.
        var target = at with { X = width * 0.5f - width / display.Places * (index + 1) + own * 0.5f };
        var (before, seconds) = (currentIndex, MoveSeconds / battleSpeed);
        currentIndex = index;
        // Lets the interrupted move report its end, or the display would go on counting it.
        move?.Cancel(callOnComplete: true);
        var scale = new Vector3(index == 0 ? FirstScale : 1);
        // A newcomer is put in place without a slide. Here onComplete runs before the method
        // returns.
        if (before < 0 || before == index)
        {
            if (before < 0)
                (Transform.LocalPosition, Transform.LocalScale) = (target, scale);
            onComplete();
            return;
        }
        Tween.Scale(Transform, scale, seconds);
        // Falling back, as from 0 to 3, swings below the line, and jumping ahead swings above it.
        // An ordinary advance goes straight.
        var arc = new Vector3(0, index > before ? -ArcHeight : ArcHeight, 0);
        move = index > before || jumped
            ? Tween.Along(Transform, [at, at + arc, target + arc, target], seconds)
            : Tween.MoveLocal(Transform, target, seconds);
        move.Ended += onComplete;
    }

    public void UpdateToMonster(BattleMonsterInstance? monster, int tu, bool friendly)
    {
        Data = new() { Tu = tu, Bmi = monster };
        if (monster is null)
        {
            // The next fighter to use this item then appears in its place and doesn't slide there
            // from the old one.
            currentIndex = -1;
            return;
        }
        borderImage.Color = friendly ? SideColors.Friend : SideColors.Foe;
        if (tuCounterImage != null)
            tuCounterImage.Color = friendly ? SideColors.Friend : SideColors.Foe;
    }

    /// <summary>At once, in the middle of whatever it does.</summary>
    public void Leave()
    {
        move?.Cancel();
        Tween.CancelAll(SceneObject);
        UpdateToMonster(null, 0, false);
        canvas.Alpha = 0;
        SceneObject.SetActive(false);
    }

    public void FadeIn(Action onComplete, float battleSpeed)
    {
        SceneObject.SetActive(true);
        Fade(1, onComplete, battleSpeed);
    }

    public void FadeOut(Action onComplete, float battleSpeed) => Fade(0, () =>
    {
        // The item may have got a new fighter during the fade, and has to stay active then.
        if (IsFree)
            SceneObject.SetActive(false);
        onComplete();
    }, battleSpeed);

    private void Fade(float alpha, Action onEnded, float battleSpeed) => Tween.Alpha(canvas, alpha, MoveSeconds / battleSpeed).Ended += onEnded;
}
