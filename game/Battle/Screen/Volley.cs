using Brindle.Battle;

namespace Nightlore;

/// <summary>Tells the further hits of one ability from a new turn: the engine sends each hit as an attack of its own.</summary>
public sealed class Volley
{
    private (int Fighter, string? Ability)? last;

    public bool GoesOn(RemoteBattlePacket packet)
    {
        if (packet is EffectBattlePacket)
            return false;
        var former = last;
        last = packet is MonsterAttackPacket attack ? (attack.bmi, attack.abilityName) : null;
        return last is not null && last == former;
    }

    /// <param name="inLine">What will be shown next.</param>
    public static bool IsFollowed(MonsterAttackPacket hit, IEnumerable<RemoteBattlePacket> inLine) =>
        inLine.FirstOrDefault(static x => x is not EffectBattlePacket) is MonsterAttackPacket next
            && (next.bmi, next.abilityName) == (hit.bmi, hit.abilityName);
}
