namespace Brindle.Battle;

public sealed class AbilityConfig : Model
{
    /// <summary>Names of ability components, in the order in which they act.</summary>
    public List<string>? Components { get; set; }
}
