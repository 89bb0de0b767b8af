using Brindle;
using Brindle.Battle;
using Xunit;

namespace Nightlore.Tests;

public sealed class BattleTallyTests
{
    private const long Points = 5000;

    /// <summary>Four begin and two step in for the first two, who had done most. Nobody calls on the seventh.</summary>
    [Fact]
    public void Winners_are_those_who_stand_at_the_end()
    {
        var tally = new BattleTally();
        tally.Count(Update([1, 2, 3, 4], [5, 6, 7], []));
        tally.Count(new EffectBattlePacket { effects = [.. Enumerable.Range(1, 4).Select(static x => new EffectEntry { user = x, target = 9, damage = 1000 / x, remainingHp = Points })] });
        tally.Count(Update([5, 6, 3, 4], [7], [1, 2]));
        var summary = tally.Of("Home")!;
        Assert.Equal(["3", "4", "5", "6"], summary.Fighters.Select(static x => x.Monster.Name));
        Assert.Equal((2083, new BattleEnding(7, 2, 1, 0)), (summary.Damage, summary.Ending));
        Assert.Equal([("1", 1000), ("2", 500)], summary.Others.Select(static x => (x.Monster.Name, x.Damage)));

        tally.Count(Update([6], [], [1, 2, 3, 4, 5, 7]));
        Assert.Equal("6", Assert.Single(tally.Of("Home")!.Fighters).Monster.Name);
        tally.Count(Update([], [], [1, 2, 3, 4, 5, 6, 7]));
        Assert.Equal(["1", "2", "3", "4"], tally.Of("Home")!.Fighters.Select(static x => x.Monster.Name));
    }

    [Fact]
    public void Of_two_with_one_name_it_is_told_whose_felled_most()
    {
        foreach (var hasNamesake in new[] { false, true })
        {
            var tally = new BattleTally();
            tally.Count(Update(hasNamesake ? [1, 2, 9] : [1, 2], [], [], foe: 109));
            tally.Count(new EffectBattlePacket { effects = [new() { user = 109, target = 1, damage = 5 }, new() { user = 109, target = 2, damage = 5 }] });
            Assert.Equal((2, hasNamesake), tally.Of("Home")!.Worst is [var worst] ? (worst.Fallen.Count, worst.HasNamesake) : default);
        }
    }

    [Fact]
    public void Whoever_fell_is_told_of_also_where_each_was_felled_by_another()
    {
        var tally = new BattleTally();
        tally.Count(Update([1, 2, 3, 4], [], [], foe: 9));
        tally.Count(new MonsterAttackPacket { abilityName = "Snuffer", abilityEffects = [new() { user = 9, target = 1, damage = 5 }] });
        tally.Count(new MonsterAttackPacket { abilityName = "Steam", abilityEffects = [new() { user = 9, target = 2, damage = 5 }] });
        Assert.Equal(["Snuffer 1", "Steam 2"], Told());
        tally.Count(new MonsterAttackPacket { abilityName = "Steam", abilityEffects = [new() { user = 9, target = 4, damage = 5 }] });
        Assert.Equal(["Steam 2 4", "Snuffer 1"], Told());

        IEnumerable<string> Told() => tally.Of("Home")!.Worst.Select(static x => $"{x.Ability} {string.Join(' ', x.Fallen.Select(static one => one.Name))}");
    }

    [Fact]
    public void No_blow_takes_more_than_is_left()
    {
        var tally = new BattleTally();
        tally.Count(Update([1], [], []));
        tally.Count(new EffectBattlePacket
        {
            effects =
            [
                new() { user = 1, target = 9, damage = 4900, remainingHp = 100 },
                new() { user = 9, target = 9, damage = -50, remainingHp = 150 },
                new() { user = 1, target = 9, damage = 941 },
                new() { user = 1, target = 9, damage = 30 },
            ],
        });
        Assert.Equal(5050, tally.Of("Home")!.Damage);
    }

    private static BattleUpdatePacket Update(int[] field, int[] waiting, int[] fallen, int foe = 9) => new() { team1 = Team("Home", field, waiting, fallen), team2 = Team("Away", [foe], [], []) };

    private static BattleTeamData Team(string id, int[] field, int[] waiting, int[] fallen) => new()
    {
        Id = id,
        ActiveMonsters = [.. field.Select(static x => (BattleMonsterInstanceData?)Fighter(x))],
        Reinforcements = [.. waiting.Select(Fighter)],
        DeadMonsters = [.. fallen.Select(Fighter)],
    };

    private static BattleMonsterInstanceData Fighter(int id) => new() { Id = id, Hp = Points, Buffs = [], Mi = new() { Monster = new() { Name = $"{id % 100}" } } };
}
