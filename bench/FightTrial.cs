using System.Collections.Concurrent;
using System.Diagnostics;
using Brindle.Battle;
using Duskmere;

namespace Nightlore.Bench;

/// <summary>
/// Fights many battles over all the sample data and counts those that hang, throw, break a rule that always holds or end
/// differently when they are repeated. Then it repeats them without one kind of component after the other: a kind without which
/// every battle stays the same never took effect.
/// </summary>
internal sealed class FightTrial(ContentFolder content, int firstSeed)
{
    /// <summary>The engine never reads these two components, so it is enough that a monster had them.</summary>
    internal static readonly Type[] SilentKinds = [typeof(ReduceBuffDurationBuffComponent), typeof(StunAbsorbBuffComponent)];

    private readonly ConcurrentDictionary<Type, bool> held = [];

    public bool Run(int count)
    {
        var digests = new ulong[count];
        var failures = 0;
        var watch = Stopwatch.StartNew();
        Parallel.For(0, count, i =>
        {
            try
            {
                digests[i] = Fight(firstSeed + i, null);
            }
            catch (Exception failure)
            {
                Interlocked.Increment(ref failures);
                Console.WriteLine($"seed {firstSeed + i}: {failure.Message.Split(" Aborting")[0]}");
            }
        });
        var perSecond = count / watch.Elapsed.TotalSeconds;

        for (var i = 0; i < count; i += 10)
        {
            if (digests[i] != 0 && Fight(firstSeed + i, null) != digests[i])
            {
                failures++;
                Console.WriteLine($"seed {firstSeed + i}: goes another way when it is repeated");
            }
        }

        foreach (var kind in Kinds().Where(kind => !TookEffect(kind, digests)))
        {
            failures++;
            Console.WriteLine($"never took effect: {kind.Name}");
        }

        Console.WriteLine($"fights {count} failures {failures} per second {perSecond:F0}");
        return failures == 0;
    }

    /// <summary>All but the sacrifice: the computer gives up a friend only for the blow that ends the fight, after which nothing can change.</summary>
    private static IEnumerable<Type> Kinds()
    {
        return typeof(BaseComponent).Assembly.GetTypes()
            .Where(type => type.IsSubclassOf(typeof(BaseComponent)) && !type.IsAbstract && type != typeof(SacrificeAbilityComponent));
    }

    private bool TookEffect(Type kind, ulong[] digests)
    {
        if (SilentKinds.Contains(kind))
        {
            return held.ContainsKey(kind);
        }

        for (var i = 0; i < digests.Length; i++)
        {
            if (digests[i] != 0 && Fight(firstSeed + i, kind) != digests[i])
            {
                return true;
            }
        }

        return false;
    }

    private ulong Fight(int seed, Type? without)
    {
        using var battle = Battle.Over(without == null ? content : new ContentWithout(content, without));
        var watch = new RuleWatch(battle, held);
        battle.SetBattleView(watch);
        var (first, second) = SampleFights.Make(content, seed);
        battle.StartBattle(first, second, seed);
        return watch.Finish();
    }
}
