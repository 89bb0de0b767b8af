namespace Brindle.Battle;

/// <summary>Asks the player for an ability. The answer is an <see cref="AbilityPickedPacket"/>.</summary>
public sealed class PromptAbilityPickPacket : RemoteBattlePacket
{
    public int bmi;

    /// <summary>Ability name to the ids of the targets it is recommended for.</summary>
    public Dictionary<string, List<int>> recommended = [];

    /// <summary>Ability name to its cost in time units for this monster.</summary>
    public Dictionary<string, int> tuCosts = [];

    /// <summary>Ability name to the key of the text that explains why it can't be used.</summary>
    public Dictionary<string, string> unusable = [];

    public int teamSpirit;
    public int spirit;
}
