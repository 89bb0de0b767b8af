using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Lets the player choose whom an ability meets, by tapping them. One handler serves one choice.</summary>
public sealed class BattleTargetSelectHandler
{
    private static readonly Color faded = new(0.5f, 0.5f, 0.5f, 1);

    private readonly List<int> friendlyTargets = [];
    private readonly List<int> enemyTargets = [];
    private readonly List<BattleCharacterSlot> fadedSlots = [];
    private readonly List<BattleCharacterSlot> targetingSlots = [];
    private Action<List<int>> onFinish = null!;
    private List<int>? recommended;
    private int totalTargets;

    public bool AllTargetsSelected => friendlyTargets.Count + enemyTargets.Count == totalTargets;

    /// <param name="finish">Hears the ids, those of the own side first.</param>
    public void Initialize(
        BattleTargeting targeting, List<int>? suggestions, IReadOnlyList<BattleCharacterSlot> friendlySlots, IReadOnlyList<BattleCharacterSlot> enemySlots,
        Action<List<int>> finish, BattleMonsterInstance acting)
    {
        (onFinish, recommended) = (finish, suggestions);
        totalTargets = Offer(friendlySlots, friendlyTargets, targeting.FriendlyTargets) + Offer(enemySlots, enemyTargets, targeting.EnemyTargets);

        int Offer(IReadOnlyList<BattleCharacterSlot> slots, List<int> chosen, int count)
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
                var isRecommended = recommended?.Contains(slot.Bmi!.Id) == true;
                targetingSlots.Add(slot);
                slot.InitTarget(x => NotifyTargetSelected(chosen, x, count, isRecommended));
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
    }

    /// <summary>One more of those who are offered, as a tap on them would.</summary>
    public void ChooseBest() => targetingSlots.Where(x => x.Bmi is { } monster && !friendlyTargets.Contains(monster.Id) && !enemyTargets.Contains(monster.Id))
        .MaxBy(x => recommended?.Contains(x.Bmi!.Id) == true)?.DoTarget();

    public void EndTargeting()
    {
        foreach (var slot in targetingSlots)
        {
            slot.InitTarget(static _ => { });
            slot.HideTarget();
        }
        foreach (var slot in fadedSlots)
            slot.SetColor(Color.White);
    }

    private static TargetType Offered(bool isRecommended) => isRecommended ? TargetType.Recommended : TargetType.Selectable;
}
