using System.Numerics;
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Who acts next, the first at the right end. Portraits slide to their new places; those that jumped the queue arc over the others.</summary>
public sealed class BattleTurnQueueDisplay : Component
{
    [Authored] private List<BattleTurnQueueDisplayItem> items = [];

    private SortedList<int, int>? currentQueue;
    private int animatingItems;
    private int run;

    public bool IsAnimating => animatingItems != 0;
    public int Places => items.Count;

    /// <param name="queue">Time unit to the fighter's id.</param>
    /// <param name="jumpers">Fighters that an effect has moved.</param>
    public void UpdateQueueDisplay(
        IReadOnlyDictionary<int, BattleMonsterInstance> monsters, SortedList<int, int> queue, List<int> jumpers, List<BattleMonsterInstance?> friendly, float battleSpeed)
    {
        List<BattleTurnQueueDisplayItem> leftovers = [.. items];
        var current = run;
        for (var i = 0; i < queue.Count; i++)
        {
            var (tu, id) = (queue.GetKeyAtIndex(i), queue.GetValueAtIndex(i));
            var known = currentQueue?.Values.Contains(id) == true ? leftovers.Find(x => x.Data?.Bmi?.Id == id) : null;
            var item = known ?? leftovers.Find(static x => x.IsFree);
            if (item is null || !monsters.TryGetValue(id, out var monster))
                continue;
            leftovers.Remove(item);
            animatingItems++;
            item.UpdateToMonster(monster, tu, friendly.Exists(x => x?.Id == id));
            item.SceneObject.SetActive(true);
            if (known is not null)
                item.MoveToIndex(this, i, jumpers.Contains(id), End, battleSpeed);
            else
                item.MoveToIndex(this, i, false, () => item.FadeIn(End, battleSpeed), battleSpeed);
        }

        foreach (var item in leftovers)
        {
            if (item.IsFree)
            {
                item.SceneObject.SetActive(false);
                continue;
            }
            animatingItems++;
            item.UpdateToMonster(null, 0, false);
            item.FadeOut(End, battleSpeed);
        }
        currentQueue = queue;

        void End()
        {
            if (current == run)
                animatingItems--;
        }
    }

    public void ResetTurnDisplay()
    {
        run++;
        (currentQueue, animatingItems) = (null, 0);
        foreach (var item in items)
            item.Leave();
    }
}

public sealed partial class BattleTurnQueueDisplayItemData : ObservableObject
{
    [ObservableProperty] private int tu;

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(Monster))]
    private BattleMonsterInstance? bmi;

    public Monster? Monster => Bmi?.Mi?.Monster;
}

public sealed class BattleTurnQueueDisplayItem : ObservableComponent
{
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
        var target = at with { X = width * 0.5f - width / display.Places * (index + 1) + own * 0.5f };
        var (before, seconds) = (currentIndex, MoveSeconds / battleSpeed);
        currentIndex = index;
        move?.Cancel(callOnComplete: true);
        var scale = new Vector3(index == 0 ? FirstScale : 1);
        if (before < 0 || before == index)
        {
            if (before < 0)
                (Transform.LocalPosition, Transform.LocalScale) = (target, scale);
            onComplete();
            return;
        }
        Tween.Scale(Transform, scale, seconds);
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
        if (IsFree)
            SceneObject.SetActive(false);
        onComplete();
    }, battleSpeed);

    private void Fade(float alpha, Action onEnded, float battleSpeed) => Tween.Alpha(canvas, alpha, MoveSeconds / battleSpeed).Ended += onEnded;
}
