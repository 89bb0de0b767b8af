/*
 * Fights a hundred battles from drawn data, each twice from the same seed: once with a view that
 * calls itself a stub and once with one that makes the engine wait. Fight builds the arena with
 * DrawArena, attaches a Watcher and resumes the battle until its finish packet arrives. The
 * Watcher checks field, queue and teams on queue changes and stores the packets whose digest Fight
 * returns. The two digests must match, so everything random has to come from the seed.
 */
using System.Reflection;
using Brindle.Battle;
using Xunit;

namespace Nightlore.Tests;

/// <summary>
/// Battles with random catalogues: components and conditions of every kind, with any values and in any combination. Few of them make sense,
/// and the engine must keep its own rules all the same.
/// </summary>
public class BattleNonsenseTests
{
    private const int Battles = 100;

    /// <summary>
    /// Sorted by KindsOf, so an index drawn from a seed picks the same kind in both fights.
    /// </summary>
    private static readonly Type[] buffKinds = KindsOf<BuffComponent>();
    private static readonly Type[] abilityKinds = KindsOf<AbilityComponent>();

    /// <summary>Without those that ask for the turn order: it moves on after the stats of a step are known.</summary>
    private static readonly PropertyInfo[] questions =
        [.. typeof(MonsterConditions).GetProperties().Where(x => x.PropertyType.IsSubclassOf(typeof(BattleCondition)) && !x.Name.StartsWith("CurrentTu"))];

    [Fact]
    public void Whatever_the_content_says_a_battle_keeps_its_rules_and_goes_the_same_way_when_it_is_watched()
    {
        var ended = 0;
        for (var seed = 0; seed < Battles; seed++)
        {
            try
            {
                // The seed sits in both tuples only so that a failed comparison shows which battle
                // to replay. If the first fight gets stuck, the second is not fought.
                Assert.Equal((seed, Fight(seed, isWatched: false)), (seed, Fight(seed, isWatched: true)));
                ended++;
            }
            catch (StuckBattleException)
            {
                // For instance, two healers who can't hurt each other never finish.
            }
        }

        // Without a lower bound the test would pass even if all battles got stuck and nothing was
        // compared.
        Assert.InRange(ended, Battles / 2, Battles);
    }

    /// <summary>
    /// Arena, view and battle all start from the one seed, so two calls with equal seeds differ
    /// only in isWatched.
    /// </summary>
    private static ulong Fight(int seed, bool isWatched)
    {
        var arena = DrawArena(new Random(seed));
        using var battle = Battle.Over(arena);
        var view = new Watcher(battle, seed, isWatched);
        battle.SetBattleView(view);
        battle.StartBattle(arena.HomeLineup, arena.AwayLineup, seed);
        // The battle may return before its end when the view can't continue, so it is resumed
        // until the last recorded packet is the finish.
        while (view.Told.LastOrDefault() is not BattleFinishedPacket)
        {
            battle.ViewNotifyCanContinue();
        }

        return PacketDigest.Of(view.Told);
    }

    /// <summary>
    /// All draws share one Random, so adding, removing or reordering a draw changes the content of
    /// every later record for that seed.
    /// </summary>
    private static Arena DrawArena(Random random)
    {
        var arena = new Arena(random.Next(1, 7), random.Next(1, 7));
        // Needed before the loop, because Condition0 has no earlier condition to refer to and
        // falls back on "Always".
        arena.Condition("Always");
        for (var i = 0; i < 8; i++)
        {
            var condition = arena.Add(new MonsterConditions { Name = $"Condition{i}" });
            var question = questions[random.Next(questions.Length)];
            // Passing i as the limit means that Condition3, for example, can refer only to
            // Condition0 to Condition2.
            question.SetValue(condition, Draw(question.PropertyType, i));
        }

        // Buffs come after the conditions because their components may name any of the eight.
        // Durations run from -50 to 299, so zero and negative ones occur too.
        for (var i = 0; i < 12; i++)
        {
            arena.Buff($"Buff{i}", [.. DrawSome<BuffComponent>(buffKinds, i)]).StackName = AnyWord();
            arena.Get<Buff>($"Buff{i}")!.Duration = random.Next(-50, 300);
        }

        // The list is a copy, so adding abilities to the arena in the body can't disturb the loop.
        // All twelve buffs exist by now, hence the limit of 12.
        foreach (var monster in arena.GetAll<Monster>().ToList())
        {
            var skill = arena.Ability(monster.Name + "Skill", AnyRule(), [.. DrawSome<AbilityComponent>(abilityKinds, 12)]);
            skill.DamageType = (DamageType)random.Next(3);
            monster.ActiveSkills = [skill.Name, "Hit"];
            monster.PassiveSkills = [$"Buff{random.Next(12)}"];
            monster.Element = (Element)random.Next(5);
        }

        // Nothing here sends user input, so both sides have to choose their own moves.
        arena.HomeLineup.AI = arena.AwayLineup.AI = true;
        return arena;

        // Yields one to three components, and the same kind may come up twice. The draws happen as
        // the caller's spread runs through the sequence.
        IEnumerable<T> DrawSome<T>(Type[] kinds, int known)
        {
            for (var count = random.Next(1, 4); count > 0; count--)
            {
                yield return (T)Draw(kinds[random.Next(kinds.Length)], known);
            }
        }

        // Records refer only to earlier ones, so that no reference leads back to its own record.
        object Draw(Type kind, int known)
        {
            // Needs a public constructor without parameters on each kind.
            var drawn = Activator.CreateInstance(kind)!;
            foreach (var member in kind.GetProperties().Where(x => x.CanWrite && x.Name != nameof(Model.Name)))
            {
                // The order of the arms matters: special names come before general types, or
                // "ModelType" would get a random word like other strings. A condition's own
                // "Condition" must also be caught before the EndsWith arm, which could name a
                // later record and close a circle. Optional conditions are null two times in
                // three. A property that no arm covers throws, so a new type of content can't go
                // untested unnoticed.
                member.SetValue(drawn, (member.Name, member.PropertyType) switch
                {
                    (_, var type) when type == typeof(bool) => random.Next(2) == 0,
                    ("Buffs", _) => new List<string> { known == 0 ? "Mark" : $"Buff{random.Next(known)}" },
                    ("Targeting", _) => AnyRule(),
                    ("ModelType", _) => "Home1",
                    ("Condition", _) when kind.IsSubclassOf(typeof(BattleCondition)) => known == 0 ? "Always" : $"Condition{random.Next(known)}",
                    (var name, _) when name.EndsWith("Condition") => random.Next(3) == 0 ? $"Condition{random.Next(8)}" : null,
                    (var name, _) when name.EndsWith("Conditions") => new List<string?> { random.Next(3) == 0 ? $"Condition{random.Next(8)}" : null },
                    (_, var type) when type == typeof(int) => random.Next(-20, 150),
                    (_, var type) when type == typeof(float) => random.NextSingle() * 1.5f - 0.3f,
                    (_, var type) when type == typeof(string) => AnyWord(),
                    (_, var type) when type == typeof(List<string>) => new List<string?> { AnyWord() },
                    (_, var type) when type == typeof(List<float>) => new List<float> { random.NextSingle() - 0.3f },
                    (_, var type) when type == typeof(List<Element>) => new List<Element> { (Element)random.Next(5) },
                    (_, var type) when type == typeof(BattleStats) => (BattleStats)random.Next(10),
                    var (name, type) => throw new NotSupportedException($"Draw something for {kind.Name}.{name}, a {type.Name}"),
                });
            }

            return drawn;
        }

        string AnyRule() => new[] { "One", "Self", "Enemies", "Friends", "All" }[random.Next(5)];

        // With just two words and null, separate records often share a word, such as two buffs
        // with the same StackName.
        string? AnyWord() => new[] { "Red", "Blue", null }[random.Next(3)];
    }

    /// <summary>
    /// Sorting by name matters because reflection promises no order of types.
    /// </summary>
    private static Type[] KindsOf<T>() => [.. typeof(T).Assembly.GetTypes().Where(x => x.IsSubclassOf(typeof(T)) && !x.IsAbstract).OrderBy(x => x.Name)];

    /// <summary>Checks all monsters whenever the turn order has moved on. As a watching view it makes the engine wait and gets all updates.</summary>
    private sealed class Watcher(Battle battle, int seed, bool isWatched) : IBattleView
    {
        /// <summary>
        /// A generator of its own, so pauses repeat for a seed without using up draws of the arena.
        /// </summary>
        private readonly Random patience = new(seed);
        private bool hasBegun;

        /// <summary>The packets that both kinds of view get.</summary>
        public List<RemoteBattlePacket> Told { get; } = [];

        public Action<ClientBattlePacket>? SendUserInput { get; set; }

        public Action? NotifyReady { get; set; }

        /// <summary>
        /// When watched, about one question in three is answered with no, and each question uses up
        /// a draw. Fight's loop then has to resume the battle.
        /// </summary>
        public bool CanContinue => !isWatched || patience.Next(3) > 0;

        public bool IsStub => !isWatched;

        public void AddPacket(RemoteBattlePacket packet)
        {
            // Queue changes are checked but not recorded, and other packets are dropped, so that
            // the digest covers only what both views receive.
            if (packet is MonsterAttackPacket or EffectBattlePacket or BattleFinishedPacket)
            {
                Told.Add(packet);
            }
            else if (packet is BattleQueueChangePacket change)
            {
                Check(change.queue);
            }
        }

        public void AddPackets(List<RemoteBattlePacket> packets) => packets.ForEach(AddPacket);

        public void LogDebug(string message)
        {
        }

        public void LogError(string message)
        {
        }

        private void Check(SortedList<int, int> queue)
        {
            var onField = new List<int>();
            foreach (var monster in battle.Field)
            {
                onField.Add(monster.Id);
                Assert.InRange(monster.Spirit, 0, Battle.MAX_SPIRIT);
                Assert.True(monster.Hp <= monster.MaxHp, $"Battle {seed}: {monster} has {monster.Hp} of {monster.MaxHp} hit points");

                // Buffs that the monsters of the first step bring along count only from the next step on.
                if (hasBegun && !monster.Summoned)
                {
                    CheckStat(monster, BattleStats.HP, 1000);
                    // Relies on the enum's order: every stat from Atk to MDef must start at 500.
                    for (var stat = BattleStats.Atk; stat <= BattleStats.MDef; stat++)
                    {
                        CheckStat(monster, stat, 500);
                    }
                }
            }

            hasBegun = true;
            // Compared as sorted lists, so a monster that is missing from the queue, queued twice
            // or still queued after leaving the field fails here.
            Assert.Equal(onField.Order(), queue.Values.Order());
            // Keys are sorted, so the first is the smallest: whoever is next must stand at time 0.
            Assert.True(queue.Count == 0 || queue.Keys[0] == 0);
            foreach (var team in battle.GetTeams())
            {
                var everybody = team.AllMonsters();
                Assert.Equal(everybody.Count, everybody.Distinct().Count());
                Assert.InRange(team.Spirit, 0, Battle.MAX_SPIRIT);
            }
        }

        /// <summary>
        /// Works the stat out afresh from the buffs and compares it with the engine's cached value,
        /// which catches a cache that wasn't renewed.
        /// </summary>
        private void CheckStat(BattleMonsterInstance monster, BattleStats stat, long atStart)
        {
            var scalar = 1f;
            foreach (var buff in monster.Buffs)
            {
                scalar += buff.ScalarForStat(battle, stat);
            }

            // Scalars add up rather than multiply: 500 with buffs of 0.25 and -0.5 gives 500 *
            // 0.75 = 375. A sum below zero counts as 0, and the result is then raised to 1.
            var expected = Math.Max(1, (long)(atStart * Math.Max(0f, scalar)));
            Assert.True(expected == monster.GetCachedStat(stat), $"Battle {seed}: {stat} of {monster} is {monster.GetCachedStat(stat)}, not {expected}");
        }
    }
}
