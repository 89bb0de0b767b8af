namespace Brindle.Battle;

/// <summary>Guides the computer's choice of targets: names of monster conditions.</summary>
public sealed class AbilityAI : Model
{
    public List<string>? GoodTargetConditions { get; set; }
    public List<string>? BadTargetConditions { get; set; }
}
