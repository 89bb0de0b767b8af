namespace Brindle.Battle;

public sealed class BuffAfterTimeBuffComponent : TriggeredBuffComponent
{
    /// <summary>Time units that the buff must have been held; from then on it triggers whenever time passes.</summary>
    public int Time { get; set; }

    public override void NotifyTimePassed(BuffInstance bi, Battle battle, int tuPassed)
    {
        if (bi.TimeInBattle >= Time)
        {
            GiveToTargeting(bi, battle);
        }
    }
}
