/*
 * Holds the project's own random numbers and number conversions to exact results, since a seed
 * must keep giving the same battle. The generator is compared with the runtime's seeded one and
 * with fixed numbers, then ordering by draws and truncation are checked on small cases.
 */
using Brindle.Battle;
using Duskmere;
using Xunit;

namespace Nightlore.Tests;

public class BattleRandomTests
{
    /// <summary>The runtime's seeded generator makes the same numbers, but doesn't promise to go on doing so.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(-7)]
    [InlineData(20260612)]
    [InlineData(int.MaxValue)]
    [InlineData(int.MinValue)]
    public void Every_kind_of_draw_gives_the_known_sequence(int seed)
    {
        var ours = new SubtractiveGenerator(seed);
        var known = new Random(seed);
        // Both generators advance in step, so a draw that used up too many numbers would also
        // spoil the comparisons after it. The first round covers the empty ranges, where i is 0.
        for (var i = 0; i < 500; i++)
        {
            Assert.Equal(known.Next(), ours.Next());
            Assert.Equal(known.Next(i), ours.Next(i));
            Assert.Equal(known.Next(-i, 3 * i), ours.Next(-i, 3 * i));
            // This range is wider than int.MaxValue, so its size doesn't fit in an int.
            Assert.Equal(known.Next(int.MinValue + i, int.MaxValue - i), ours.Next(int.MinValue + i, int.MaxValue - i));
            Assert.Equal(known.NextDouble(), ours.NextDouble());
        }
    }

    [Fact]
    public void The_first_draws_of_seed_0_are_fixed()
    {
        var generator = new SubtractiveGenerator(0);
        // These hold even if the runtime's generator changes.
        Assert.Equal([1559595546, 1755192844, 1649316166], [generator.Next(), generator.Next(), generator.Next()]);
        Assert.Throws<ArgumentOutOfRangeException>(() => generator.Next(-1));
        Assert.Throws<ArgumentOutOfRangeException>(() => generator.Next(2, 1));
    }

    [Fact]
    public void Ordering_draws_for_every_item_and_keeps_ties_in_order()
    {
        var random = new FixedRandom(0.5, 0.1, 0.5, 0.1);
        List<string> items = ["a", "b", "c", "d"];
        // Items sort by their draws: b and d share 0.1, a and c share 0.5, and each pair keeps its
        // order.
        random.OrderByDraw(items);
        Assert.Equal(["b", "d", "a", "c"], items);
        Assert.Equal(4, random.Draws);

        // A single item needs no draw, so the count stays at 4.
        new List<string> { "alone" }.ShuffleBattleList(random);
        Assert.Equal(4, random.Draws);
    }

    [Fact]
    public void Truncating_what_does_not_fit_gives_the_smallest_number()
    {
        Assert.Equal(-3, Truncation.ToInt32(-3.9));
        Assert.Equal(int.MinValue, Truncation.ToInt32(double.PositiveInfinity));
        Assert.Equal(long.MinValue, Truncation.ToInt64(double.NaN));
        // 1e19 is beyond the largest long, about 9.22e18, yet gives the smallest one, just as
        // positive infinity does for int.
        Assert.Equal(long.MinValue, Truncation.ToInt64(1e19));
    }
}
