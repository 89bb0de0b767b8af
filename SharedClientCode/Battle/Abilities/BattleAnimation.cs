namespace Brindle.Battle;

public sealed class BattleAnimation : Model
{
    /// <summary>Animations that the user plays one after another.</summary>
    public List<string>? AnimationChain { get; set; }

    /// <summary>The place in the chain at which the cut-in shows; null for no cut-in.</summary>
    public int? AnimationCutInIndex { get; set; }
}
