namespace Brindle.Battle;

/// <summary>Pushes the holder back in the turn order, once. Modifiers may turn it into a push forward.</summary>
public sealed class StunBuffComponent : BuffComponent
{
    public int Amount { get; set; }

    public override void OnBuffApplied(BuffInstance bi, Battle battle)
    {
        var holder = bi.Parent!;
        var delay = Amount;
        foreach (var held in holder.Buffs)
        {
            delay = held.ModifyStunAmount(battle, delay);
        }

        if (delay >= 0)
        {
            battle.AddTuToMonster(holder, delay, false);
        }
        else
        {
            battle.QueueBetweenStepAction(new AddTuBetweenStepAction(holder, delay));
        }
    }
}
