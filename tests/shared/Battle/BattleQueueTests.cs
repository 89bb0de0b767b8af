/*
 * Pins down how the battle queue gives each monster a time of its own when monsters are added,
 * moved, delayed or removed. The constructor queues three monsters at times 0, 1 and 2 for each
 * test, as xUnit creates a new instance every time, and the tests compare the text from Order
 * after each change.
 */
using Brindle.Battle;
using Xunit;

namespace Nightlore.Tests;

public class BattleQueueTests
{
    private readonly Arena arena = new Arena(home: 4, away: 1).Start();
    private readonly BattleQueue queue = new();
    /// <summary>
    /// The constructor leaves d out of the queue, to serve as the newcomer.
    /// </summary>
    private readonly BattleMonsterInstance a, b, c, d;

    public BattleQueueTests()
    {
        (a, b, c, d) = (arena.Home1, arena.Home2, arena["Home3"], arena["Home4"]);
        queue.Add(0, a);
        queue.Add(1, b);
        queue.Add(2, c);
    }

    /// <summary>
    /// Writes each entry as the last character of the model type and the time, so Home3 at time 0
    /// becomes "3:0".
    /// </summary>
    private string Order => string.Join(" ", queue.GetQueue().Select(entry => $"{entry.Value.Mi!.ModelType[^1]}:{entry.Key}"));

    [Fact]
    public void Priority_pushes_the_run_behind_it_back_by_one()
    {
        queue.SetTuForMonsterWithPriority(c, 0);
        Assert.Equal("3:0 1:1 2:2", Order);

        // The monster's own place counts as occupied: the run 0, 1, 2 moves back to 1, 2, 3 and c
        // returns to 0, which leaves a gap at 1.
        queue.SetTuForMonsterWithPriority(c, 0);
        Assert.Equal("3:0 1:2 2:3", Order);
    }

    [Fact]
    public void Without_priority_a_monster_takes_the_next_free_time_and_stays_if_that_is_its_own()
    {
        // Times 1 and 2 are taken, so a lands on 3, and the time 0 it left stays empty.
        queue.SetTuForMonster(a, 1);
        Assert.Equal("2:1 3:2 1:3", Order);

        queue.SetTuForMonster(a, 2);
        Assert.Equal("2:1 3:2 1:3", Order);
    }

    [Fact]
    public void A_newcomer_flips_a_coin_for_each_occupied_time()
    {
        // An even number tries the next time, an odd one takes the place.
        queue.Add(0, d, new CoinFlips(2, 3));
        // The 2 sends d past time 0, the 3 lets it take time 1, and the two monsters from there on
        // move back by one.
        Assert.Equal("1:0 4:1 2:2 3:3", Order);
    }

    [Fact]
    public void Added_time_never_leads_before_0_and_always_counts_as_a_jump()
    {
        // 1 - 50 is raised to 0, but a stands there, so b ends up on 1 again and still counts as a
        // jumper.
        queue.AddTuToMonster(b, -50, false);
        queue.AddTuToMonster(c, 100, true);
        Assert.Equal("1:0 2:1 3:102", Order);
        Assert.Equal([b.Id, c.Id], queue.GetQueueJumpersAndClear());
        Assert.Empty(queue.GetQueueJumpersAndClear());
    }

    [Fact]
    public void Time_runs_to_the_first_monster()
    {
        queue.Remove(a);
        queue.Remove(b);
        // Returns the time that passed, here 2, and takes it off the remaining entries.
        Assert.Equal(2, queue.AdvanceQueueToFront());
        Assert.Equal("3:0", Order);
        Assert.Equal(-1, queue.TimeForMonster(a));
        Assert.Throws<InvalidOperationException>(() => queue.Remove(a));
    }

    /// <summary>
    /// Hands out the given numbers in order. Drawing more than given, or in another way, throws and
    /// fails the test.
    /// </summary>
    private sealed class CoinFlips(params int[] draws) : IBattleRandom
    {
        private int next;

        public int RandomNext() => draws[next++];

        public int RandomNext(int max) => throw new NotSupportedException();

        public int RandomNext(int min, int max) => throw new NotSupportedException();

        public double RandomNextDouble() => throw new NotSupportedException();
    }
}
