namespace Brindle.Battle;

/// <summary>
/// A monster uses an ability. The effects join <see cref="abilityEffects"/> after the view received the packet,
/// within the same step: a view reads them when it plays the packet, never in <see cref="IBattleView.AddPacket"/>.
/// </summary>
public sealed class MonsterAttackPacket : RemoteBattlePacket
{
    public int bmi;
    public List<int> targets = [];
    public string? abilityName;
    public List<EffectEntry> abilityEffects = [];

    /// <summary>Characters who were hit in a friend's place.</summary>
    public List<(int Guard, int Friend)> guards = [];

    /// <summary>Targets that a buff missed by chance.</summary>
    public List<int> missed = [];

    /// <summary>Shared by all battles without a view that shows them; it stays empty.</summary>
    internal static readonly MonsterAttackPacket Unheard = new();

    public void AddMiss(int target)
    {
        if (this != Unheard)
        {
            missed.Add(target);
        }
    }

    /// <summary>Several hits of one effect on one target show as one number.</summary>
    public void AddEffectEntry(int target, int attacker, string? effect, long damageDealt, long remainingHp)
    {
        if (this == Unheard)
        {
            return;
        }

        foreach (var entry in abilityEffects)
        {
            if (entry.target != target || entry.effect != effect)
            {
                continue;
            }

            entry.damage += damageDealt;
            entry.remainingHp = remainingHp;
            return;
        }

        abilityEffects.Add(new EffectEntry
        {
            target = target,
            user = attacker,
            effect = effect,
            damage = damageDealt,
            remainingHp = remainingHp,
        });
    }
}
