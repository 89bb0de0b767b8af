/*
 * Reduces a list of packets to one 64-bit hash, so that two runs of a battle can be compared by a
 * single number. Of creates a fresh digest and feeds it the packets in order; the Add overloads
 * break each packet down into numbers, and these all end in Add(long), which alone changes the
 * hash. Order matters throughout: swapping two Add calls changes the digests, so compare only
 * digests taken by the same code.
 */
using Duskmere;

namespace Brindle.Battle;

/// <summary>
/// A number that two battles share only when all their packets are the same. Monsters count by the order in which they
/// appear: their ids go on from battle to battle. Take it when the battle is over, since attacks get their effects late.
/// </summary>
public sealed class PacketDigest
{
    /// <summary>
    /// Shared by all packets of one digest, so a monster keeps its place from its first appearance
    /// to the end.
    /// </summary>
    private readonly Dictionary<int, int> placeOfId = [];
    /// <summary>
    /// The start value of FNV-1a. Whole 64-bit values are mixed in instead of bytes, so the results
    /// differ from standard FNV-1a.
    /// </summary>
    private ulong hash = 14695981039346656037;

    private PacketDigest()
    {
    }

    public static ulong Of(List<RemoteBattlePacket> packets)
    {
        var digest = new PacketDigest();
        foreach (var packet in packets)
        {
            digest.Add(packet);
        }

        return digest.hash;
    }

    private void Add(RemoteBattlePacket packet)
    {
        // The type name keeps packets of different types apart even when their fields are equal. A
        // type without a case below counts only by name and delay, so a new packet type with
        // content needs its own case.
        Add(packet.GetType().Name);
        Add(packet.delay);
        switch (packet)
        {
            case BattleUpdatePacket update:
                Add(update.team1);
                Add(update.team2);
                AddQueue(update.queue, update.queueJumpers);
                break;

            case BattleQueueChangePacket change:
                AddQueue(change.queue, change.jumpers);
                break;

            case PromptAbilityPickPacket prompt:
                AddId(prompt.bmi);
                AddEach(prompt.recommended, ids => AddEach(ids, AddId));
                AddEach(prompt.tuCosts, cost => Add(cost));
                AddEach(prompt.unusable, Add);
                Add(prompt.teamSpirit);
                Add(prompt.spirit);
                break;

            case AbilityPickError error:
                Add(error.key);
                break;

            case MonsterAttackPacket attack:
                AddId(attack.bmi);
                AddEach(attack.targets, AddId);
                Add(attack.abilityName);
                AddEach(attack.abilityEffects, Add);
                AddEach(attack.guards, x =>
                {
                    AddId(x.Guard);
                    AddId(x.Friend);
                });
                AddEach(attack.missed, AddId);
                break;

            case EffectBattlePacket effects:
                AddEach(effects.effects, Add);
                break;

            case BattleFinishedPacket finished:
                Add(finished.winner);
                Add(finished.draw);
                break;

            case ErrorMessagePacket message:
                Add(message.key);
                break;
        }
    }

    private void Add(BattleTeamData team)
    {
        Add(team.Id);
        Add(team.Ai);
        AddEach(team.Reinforcements, Add);
        AddEach(team.ActiveMonsters, monster =>
        {
            // Records empty slots as well, so a monster in slot 0 and the same monster in slot 1
            // give different digests.
            Add(monster != null);
            if (monster is { } present)
            {
                Add(present);
            }
        });
        AddEach(team.DeadMonsters, Add);
        Add(team.Spirit);
        Add(team.PlayerRank);
        Add(team.WarWins);
    }

    private void Add(BattleMonsterInstanceData monster)
    {
        // Mi is the live character, so this takes its state at the time of the digest, not at the
        // time of the packet.
        Add(CommonUtils.Serialize(monster.Mi));
        AddEach(monster.Buffs, Add);
        Add(monster.Hp);
        Add(monster.TimeInBattle);
        Add(monster.Kills);
        Add(monster.Spirit);
        AddId(monster.Id);
        // Covers the enum values from Strength to MDef, both included. A stat outside that range
        // doesn't count.
        for (var stat = BattleStats.Strength; stat <= BattleStats.MDef; stat++)
        {
            Add(monster.CachedBattleStats[stat]);
        }
    }

    private void Add(BuffInstanceData buff)
    {
        Add(buff.Buff?.Name);
        Add(buff.ModelType);
        Add(buff.DurationLeft);
        Add(buff.TimeInBattle);
        Add(buff.TurnsInBattle);
        Add(buff.ShowIconConditionMet);
    }

    private void Add(EffectEntry effect)
    {
        AddId(effect.target);
        AddId(effect.user);
        Add(effect.effect);
        Add(effect.damage);
        Add(effect.remainingHp);
        Add(effect.text);
        Add(effect.icon);
        Add(effect.isDebuffIcon);
    }

    private void AddQueue(SortedList<int, int> queue, List<int> jumpers)
    {
        Add(queue.Count);
        // A SortedList is walked by ascending key, so the order in which the queue was filled has
        // no effect.
        foreach (var (tu, id) in queue)
        {
            Add(tu);
            AddId(id);
        }

        AddEach(jumpers, AddId);
    }

    private void AddEach<T>(List<T> items, Action<T> add)
    {
        // The count in front keeps neighbouring lists apart: [1], [2, 3] goes in as 1, 1, 2, 2, 3,
        // but [1, 2], [3] as 2, 1, 2, 1, 3.
        Add(items.Count);
        foreach (var item in items)
        {
            add(item);
        }
    }

    private void AddEach<T>(Dictionary<string, T> items, Action<T> add)
    {
        // Entries go in as the dictionary yields them, without sorting, so the same entries in
        // another order change the digest.
        Add(items.Count);
        foreach (var (name, item) in items)
        {
            Add(name);
            add(item);
        }
    }

    private void AddId(int id)
    {
        if (!placeOfId.TryGetValue(id, out var place))
        {
            // The count is read before the entry is added, so places start at 0. Ids 57, 58, 57
            // become 0, 1, 0, and so do 91, 92, 91 in another battle.
            placeOfId[id] = place = placeOfId.Count;
        }

        Add(place);
    }

    private void Add(string? text)
    {
        // A length of -1 tells null from an empty text, which has 0.
        Add(text?.Length ?? -1);
        foreach (var character in text ?? "")
        {
            Add((long)character);
        }
    }

    private void Add(bool value) => Add(value ? 1L : 0L);

    /// <summary>
    /// Takes the exact bits, so a difference in the last digit shows. A plain cast would turn both
    /// 0.25 and 0.75 into 0.
    /// </summary>
    private void Add(float value) => Add((long)BitConverter.SingleToInt32Bits(value));

    private void Add(long value)
    {
        hash = (hash ^ (ulong)value) * 1099511628211;
        // Multiplication carries only upwards; this folds the upper half into the lower one, so
        // that high bits affect the low bits too.
        hash ^= hash >> 32;
    }
}
