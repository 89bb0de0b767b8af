namespace Brindle.Battle;

public sealed class AbilityPickedPacket : ClientBattlePacket
{
    /// <summary>An ability's name, or <see cref="Ability.PASS_ABILITY"/>.</summary>
    public string ability = "";

    /// <summary>Ids of the chosen targets; null when the ability finds its own.</summary>
    public List<int>? targets;
}
