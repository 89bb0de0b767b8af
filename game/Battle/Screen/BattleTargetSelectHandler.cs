using System.Numerics;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Lets the player choose an ability's targets, by tapping them or by arrow keys. One handler serves one choice.</summary>
public sealed class BattleTargetSelectHandler
{
    /// <summary>The distance to the side of an arrow's direction counts this many times.</summary>
    private const float AsideCost = 2;

    private static readonly Color faded = new(0.5f, 0.5f, 0.5f, 1);

    private readonly List<int> friendlyTargets = [];
    private readonly List<int> enemyTargets = [];
    private readonly List<BattleCharacterSlot> fadedSlots = [];
    private readonly List<BattleCharacterSlot> targetingSlots = [];
    private Action<List<int>> onFinish = null!;
    private IReadOnlyCollection<int>? recommended;
    private int totalTargets;

    public bool AllTargetsSelected => Missing == 0;

    /// <summary>How many are still to be chosen.</summary>
    public int Missing => totalTargets - friendlyTargets.Count - enemyTargets.Count;

    /// <summary>A target was chosen or taken back, and more are to be chosen.</summary>
    public event Action? Changed;

    /// <summary>The fighter that Enter would choose; none until the player uses the arrow keys.</summary>
    public BattleCharacterSlot? Pointed
    {
        get;
        private set
        {
            field?.ShowPointer(false);
            field = value;
            value?.ShowPointer(true);
            // Only one golden marker may show, or it would be unclear which fighter Enter means.
            foreach (var slot in value is null ? [] : targetingSlots.Where(IsOpen))
                slot.SetTarget(Offered(slot == value));
        }
    }

    /// <param name="finish">Called with the chosen ids, those of the own side first.</param>
    public void Initialize(
        BattleTargeting targeting, IReadOnlyCollection<int>? suggestions, IReadOnlyList<BattleCharacterSlot> friendlySlots,
        IReadOnlyList<BattleCharacterSlot> enemySlots,
        Action<List<int>> finish, BattleMonsterInstance acting)
    {
        (onFinish, recommended) = (finish, suggestions);
        totalTargets = Offer(friendlySlots, friendlyTargets, targeting.FriendlyTargets, areFriends: true)
            + Offer(enemySlots, enemyTargets, targeting.EnemyTargets);

        int Offer(IReadOnlyList<BattleCharacterSlot> slots, List<int> chosen, int count, bool areFriends = false)
        {
            var occupied = slots.Where(static x => x.SlotHasMonster).ToArray();
            if (count < 1)
            {
                foreach (var slot in occupied.Where(x => !x.SlotIsMonster(acting)))
                {
                    slot.SetColor(faded);
                    fadedSlots.Add(slot);
                }
                return 0;
            }
            count = Math.Min(occupied.Length, count);
            foreach (var slot in occupied)
            {
                var isRecommended = IsRecommended(slot);
                targetingSlots.Add(slot);
                slot.InitTarget(x => NotifyTargetSelected(chosen, x, count, isRecommended), areFriends);
                slot.SetTarget(Offered(isRecommended));
                slot.ShowTarget();
            }
            return count;
        }
    }

    public void NotifyTargetSelected(List<int> chosen, BattleCharacterSlot slot, int count, bool isRecommended)
    {
        if (slot.Bmi is not { } monster)
            return;
        if (chosen.Remove(monster.Id))
        {
            slot.SetTarget(Offered(isRecommended));
        }
        else
        {
            slot.SetTarget(TargetType.Chosen);
            chosen.Add(monster.Id);
        }

        if (AllTargetsSelected)
        {
            EndTargeting();
            friendlyTargets.AddRange(enemyTargets);
            onFinish(friendlyTargets);
            return;
        }
        foreach (var offered in targetingSlots.Where(static x => x.SlotHasMonster))
        {
            if (chosen.Count >= count && !chosen.Contains(offered.Bmi!.Id))
                offered.HideTarget();
            else
                offered.ShowTarget();
        }
        if (Pointed is not null)
            PointAtBest();
        Changed?.Invoke();
    }

    /// <summary>Points at a good target for Enter alone: recommended ones first, then the one with the smallest share of its hit points left.</summary>
    public void PointAtBest() => Pointed = targetingSlots.Where(IsOpen).MaxBy(x => (IsRecommended(x) ? 1 : 0) - x.Bmi!.HpPercent);

    /// <summary>Moves on to the nearest fighter on that side, if there is one.</summary>
    public void PointToward(Vector2 way)
    {
        if (Pointed is not { } from)
        {
            PointAtBest();
            return;
        }
        Pointed = FindToward(from, way, targetingSlots) ?? from;
    }

    /// <summary>The nearest fighter on that side.</summary>
    public static BattleCharacterSlot? FindToward(BattleCharacterSlot from, Vector2 way, IEnumerable<BattleCharacterSlot> slots)
    {
        var start = from.SceneObject.Rect.AnchoredPosition;
        var side = new Vector2(way.Y, way.X);
        var ahead = slots.Where(x => x.SlotHasMonster && x != from).Select(x => (Slot: x, Away: x.SceneObject.Rect.AnchoredPosition - start))
            .Where(x => Vector2.Dot(x.Away, way) > Math.Abs(Vector2.Dot(x.Away, side)));
        return ahead.OrderBy(x => Vector2.Dot(x.Away, way) + AsideCost * Math.Abs(Vector2.Dot(x.Away, side))).FirstOrDefault().Slot;
    }

    /// <summary>As a tap on them would.</summary>
    public void ChoosePointed() => Pointed?.DoTarget();

    public void EndTargeting()
    {
        Pointed = null;
        foreach (var slot in targetingSlots)
        {
            slot.InitTarget(null);
            slot.HideTarget();
        }
        foreach (var slot in fadedSlots)
            slot.SetColor(Color.White);
    }

    private bool IsOpen(BattleCharacterSlot slot) => slot.Bmi is { } monster && !friendlyTargets.Contains(monster.Id) && !enemyTargets.Contains(monster.Id);

    private bool IsRecommended(BattleCharacterSlot slot) => recommended?.Contains(slot.Bmi!.Id) == true;

    private static TargetType Offered(bool isRecommended) => isRecommended ? TargetType.Recommended : TargetType.Selectable;
}
