/*
 * Matches the fighters in the queue to a fixed set of portraits. UpdateQueueDisplay gives known
 * fighters their old item and newcomers a free one, and fades out what is left over. Items report
 * back through End, which lowers the count behind IsAnimating. ResetTurnDisplay starts a new run,
 * so that reports from before it no longer count.
 */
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
        IReadOnlyDictionary<int, BattleMonsterInstance> monsters, SortedList<int, int> queue, List<int> jumpers,
        List<BattleMonsterInstance?> friendly, float battleSpeed)
    {
        List<BattleTurnQueueDisplayItem> leftovers = [.. items];
        var current = run;
        for (var i = 0; i < queue.Count; i++)
        {
            var (tu, id) = (queue.GetKeyAtIndex(i), queue.GetValueAtIndex(i));
            // Taken items leave the list, so a second entry of the same fighter gets a free one.
            // An item that is still fading out is free already.
            var known = currentQueue?.Values.Contains(id) == true ? leftovers.Find(x => x.Data?.Bmi?.Id == id) : null;
            var item = known ?? leftovers.Find(static x => x.IsFree);
            // Entries that find no free item aren't shown. A known item whose fighter is missing
            // from the dictionary stays among the leftovers and fades out.
            if (item is null || !monsters.TryGetValue(id, out var monster))
                continue;
            leftovers.Remove(item);
            // Counted first, because MoveToIndex may call End before it returns.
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
            // With two items under way, a reset sets the count to 0. Without this check, ends that
            // came in later would make it -2.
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
