namespace Brindle.Battle;

/// <summary>The holder loses every turn for as long as it holds the buff.</summary>
public sealed class LoseTurnBuffComponent : BuffComponent
{
    public int DelayTime { get; set; }

    public override bool IsDisabled(out int delay)
    {
        delay = DelayTime;
        return true;
    }
}
