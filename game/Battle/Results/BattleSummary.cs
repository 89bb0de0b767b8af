using System.Globalization;
using Brindle;
using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>One of those who fought, as the result shows them.</summary>
/// <param name="Share">The damage, as a part of the most that anybody on the same side has done.</param>
public sealed record BattleFighterSummary(Monster Monster, int Level, long Damage, float Share);

/// <summary>What a battle came to for one side: all its damage, and of those who stood at the end the ones who did most.</summary>
public sealed record BattleSummary(int Turns, long Damage, ListModel<BattleFighterSummary> Fighters)
{
    /// <summary>None where no ladder is climbed.</summary>
    public LadderMove? Ladder { get; init; }

    /// <summary>None outside the tower.</summary>
    public TowerStep? Step { get; init; }

    /// <summary>Who was met in person.</summary>
    public string? Guest { get; init; }

    /// <summary>What whoever isn't among the fighters shown has done: the fallen, and creatures that were called.</summary>
    public IReadOnlyList<(Monster Monster, long Damage)> Others { get; init; } = [];
    public string? OthersText { get; init; }
    public bool HasOthers => !string.IsNullOrEmpty(OthersText);

    /// <summary>What felled somebody of this side, beginning with what felled most.</summary>
    public IReadOnlyList<BattleBlow> Worst { get; init; } = [];
    public string? WorstText { get; init; }
    public bool HasWorst => !string.IsNullOrEmpty(WorstText);

    /// <summary>Whoever has learned least of those who began the fight: the others may never come to it.</summary>
    public string? Weakest { get; init; }
    public BattleEnding Ending { get; init; } = new(0, 0, 0, 0);
}

/// <summary>Who was still standing. Creatures that were called during the fight don't count.</summary>
public sealed record BattleEnding(int Own, int OwnFallen, int Foes, int FoesFallen);

/// <param name="Ability">None for what went on hurting after an ability.</param>
/// <param name="HasNamesake">Somebody of the same name fought on the side that was hit.</param>
public sealed record BattleBlow(Monster By, string? Ability, IReadOnlyList<Monster> Fallen, bool HasNamesake);

/// <summary>Counts what the packets of a battle tell, also those that nobody sees because they are skipped.</summary>
public sealed class BattleTally
{
    private const int FightersShown = 4;

    private readonly Dictionary<int, long> damage = [];

    /// <summary>The hit points that everybody has left.</summary>
    private readonly Dictionary<int, long> left = [];

    /// <summary>The team of everybody who was ever there, called creatures included.</summary>
    private readonly Dictionary<int, string?> sides = [];
    private readonly Dictionary<int, Monster> fought = [];

    /// <summary>Who brought them down, and how.</summary>
    private readonly Dictionary<int, (int By, string? Ability)> falls = [];
    private readonly Volley volley = new();
    private BattleUpdatePacket? beginning;
    private BattleUpdatePacket? latest;
    private int turns;

    public int Turns => turns;

    public void Count(RemoteBattlePacket packet)
    {
        var goesOn = volley.GoesOn(packet);
        switch (packet)
        {
            case BattleUpdatePacket update:
                beginning ??= update;
                latest = update;
                Meet(update.team1);
                Meet(update.team2);
                break;
            case MonsterAttackPacket attack:
                turns += goesOn ? 0 : 1;
                Count(attack.abilityEffects, attack.abilityName);
                break;
            case EffectBattlePacket later:
                Count(later.effects, null);
                break;
        }
    }

    /// <summary>Those of one side who came to fight; whoever only waited is left out.</summary>
    private List<BattleMonsterInstance> FightersOf(string? uid)
    {
        if (beginning is null)
            return [];
        var team = BattleTeam.FromData(beginning.team1.Id == uid ? beginning.team1 : beginning.team2);
        BattleMonsterInstance[] all = [.. team.Field, .. team.Reinforcements];
        return [.. all.Where(x => fought.ContainsKey(x.Id))];
    }

    /// <param name="uid">Whose side.</param>
    public BattleSummary? Of(string? uid)
    {
        var all = FightersOf(uid);
        if (all.Count == 0)
            return null;
        var most = Math.Max(1, all.Max(DamageOf));
        // Whoever stepped in and still stands has won it, and nobody who fell.
        var fallen = BattleTeam.FromData(latest!.team1.Id == uid ? latest.team1 : latest.team2).DeadMonsters.Select(static x => x.Id).ToHashSet();
        var standing = all.FindAll(x => !fallen.Contains(x.Id));
        var shown = (standing.Count > 0 ? standing : all).OrderByDescending(DamageOf).Take(FightersShown).ToHashSet();
        var side = sides[all[0].Id];
        return new(turns, damage.Where(x => sides.GetValueOrDefault(x.Key) == side).Sum(static x => x.Value), [.. all.Where(shown.Contains).Select(x =>
            new BattleFighterSummary(x.Mi!.Monster!, Tables.CharLevel(x.Mi.Xp, 0), DamageOf(x), (float)DamageOf(x) / most))])
        {
            Ending = EndingFor(uid),
            Worst = BlowsTo(falls.Keys.Where(x => sides.GetValueOrDefault(x) == side)),
            Others = [.. fought.Where(x => sides[x.Key] == side && !shown.Any(seen => seen.Id == x.Key)).GroupBy(static x => x.Value.Name)
                .Select(x => (x.First().Value, x.Sum(one => damage.GetValueOrDefault(one.Key)))).OrderByDescending(static x => x.Item2)],
        };
    }

    /// <summary>Who brought them down, beginning with whoever felled most, and else in the order in which it happened.</summary>
    public IReadOnlyList<BattleBlow> BlowsTo(IEnumerable<int> fallen) => [.. fallen
        .Where(x => fought.ContainsKey(x) && falls.TryGetValue(x, out var fall) && fought.ContainsKey(fall.By))
        .GroupBy(x => (fought[falls[x].By].Name, falls[x].Ability)).OrderByDescending(static x => x.Count())
        .Select(x => Tell(fought[falls[x.First()].By], x.Key.Ability, [.. x]))];

    private BattleBlow Tell(Monster by, string? ability, int[] fallen) =>
        new(by, ability, [.. fallen.Select(x => fought[x])], fought.Any(x => sides[x.Key] == sides[fallen[0]] && x.Value.NameKey == by.NameKey));

    private BattleEnding EndingFor(string? uid)
    {
        var isFirst = beginning!.team1.Id == uid;
        var (own, ownFallen) = Compare(beginning.team1, latest!.team1);
        var (foes, foesFallen) = Compare(beginning.team2, latest.team2);
        return isFirst ? new(own, ownFallen, foes, foesFallen) : new(foes, foesFallen, own, ownFallen);
    }

    private static (int All, int Fallen) Compare(in BattleTeamData before, in BattleTeamData after)
    {
        var team = BattleTeam.FromData(before);
        BattleMonsterInstance[] fighters = [.. team.Field, .. team.Reinforcements];
        var all = fighters.Select(static x => x.Id).ToHashSet();
        return (all.Count, BattleTeam.FromData(after).DeadMonsters.Count(x => all.Contains(x.Id)));
    }

    private long DamageOf(BattleMonsterInstance fighter) => damage.GetValueOrDefault(fighter.Id);

    private void Meet(in BattleTeamData team)
    {
        foreach (var active in team.ActiveMonsters)
        {
            if (active is not { } there)
                continue;
            sides[there.Id] = team.Id;
            fought[there.Id] = there.Mi!.Monster!;
            left[there.Id] = there.Hp;
        }
    }

    /// <summary>What somebody does to themselves or to friends is no feat, nor is what a blow would have done beyond the last hit point.</summary>
    private void Count(List<EffectEntry> effects, string? ability)
    {
        foreach (var effect in effects)
        {
            var before = left.GetValueOrDefault(effect.target, long.MaxValue);
            left[effect.target] = effect.remainingHp;
            if (effect.damage <= 0 || sides.GetValueOrDefault(effect.user) == sides.GetValueOrDefault(effect.target))
                continue;
            damage[effect.user] = damage.GetValueOrDefault(effect.user) + Math.Min(effect.damage, before);
            if (effect.remainingHp < 1)
                falls.TryAdd(effect.target, (effect.user, ability));
        }
    }
}

public sealed class BattleFighterCell : ListElementT<BattleFighterSummary>;

[DefaultListElement(typeof(BattleFighterCell))]
public sealed class BattleFighterList : ListModelContentProvider<BattleFighterSummary>;
