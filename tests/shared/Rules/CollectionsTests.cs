using System.Buffers.Binary;
using Duskmere;
using Xunit;

namespace Nightlore.Tests.Rules;

public class CollectionsTests
{
    [Fact]
    public void Counts_refuse_to_fall_below_nothing_unless_allowed()
    {
        var counts = new Dictionary<string, int> { ["Seed"] = 5 };

        Assert.Equal(2, counts.AdjustIntegerCount("Seed", -3));
        Assert.Null(counts.SubtractFromIntegerCount("Seed", 3));
        Assert.Null(counts.SubtractFromIntegerCount("Fruit", 1));
        Assert.Equal(new Dictionary<string, int> { ["Seed"] = 2 }, counts);

        Assert.Equal(0, counts.SubtractFromIntegerCount("Seed", 2));
        Assert.Equal(-1, counts.SubtractFromIntegerCount("Seed", 1, allowNegative: true));
        Assert.Equal(-4, counts.SubtractFromIntegerCount("Fruit", 4, allowNegative: true));
        Assert.Equal(0, counts.SubtractFromIntegerCount("Dust", 0, allowZeroSubtraction: true));

        Assert.Throws<ArgumentException>(() => counts.AddToIntegerCount("Seed", 0));
        Assert.Throws<ArgumentException>(() => counts.AddToIntegerCount("Seed", -1));
        Assert.Throws<ArgumentException>(() => counts.SubtractFromIntegerCount("Seed", -1));
        Assert.Equal(new Dictionary<string, int> { ["Seed"] = -1, ["Fruit"] = -4 }, counts);
    }

    [Fact]
    public void Maps_merge_by_adding_or_replacing()
    {
        var bag = new Dictionary<string, long> { ["Gold"] = 5 };

        bag.DictionaryMergeAdditive(new Dictionary<string, long> { ["Gold"] = 2, ["PStones"] = 1 });
        bag.DictionaryMergeSubtractive(new Dictionary<string, long> { ["Gold"] = 7, ["FStones"] = 5 });
        Assert.Equal(new Dictionary<string, long> { ["Gold"] = 0, ["PStones"] = 1, ["FStones"] = -5 }, bag);

        bag.DictionaryMergeOverride(new Dictionary<string, long> { ["Gold"] = 9 });
        Assert.Equal(9, bag["Gold"]);
    }

    [Fact]
    public void Lists_give_up_elements_only_where_they_have_some()
    {
        List<string> cards = ["a", "b"];
        Assert.Null(cards.PopAt(2));
        Assert.Equal(("a", "b"), (cards.PopAt(0), cards.LastObject()));
        Assert.Equal(["b"], cards);
        Assert.Null(new List<string>().LastObject());

        int[]? all = null;
        new[] { 1 }.AppendTo(ref all);
        new[] { 2, 3 }.AppendTo(ref all);
        default(int[]).AppendTo(ref all);
        Assert.Equal([1, 2, 3], all!);
    }

    [Fact]
    public void Weighted_draws_follow_the_weights_also_after_removals()
    {
        var list = new WeightedRandomList<string>(new Dictionary<string, int> { ["rare"] = 1, ["common"] = 3, ["odd"] = 2 });

        // Of 24 equal steps through the source's range, each weight owns four.
        var drawn = Enumerable.Range(0, 24).Select(step => list.GetRandomElement(new Scripted(step / 24.0))).ToList();
        Assert.Equal((4, 12, 8), (drawn.Count(name => name == "rare"), drawn.Count(name => name == "common"), drawn.Count(name => name == "odd")));

        Assert.Equal("common", list.RemoveRandomElement(new Scripted(0.5)));
        Assert.Equal(3, list.EndValue);
        Assert.Equal(["rare", "odd", "odd"], new[] { 0, 0.34, 0.99 }.Select(at => list.GetRandomElement(new Scripted(at))));
        Assert.Equal("rare", list.RemoveRandomElement(new Scripted(0)));
        Assert.Equal("odd", list.RemoveRandomElement(new Scripted(0)));
        Assert.Equal((0, 0), (list.Count, list.EndValue));

        Assert.Null(list.GetRandomElement(new Scripted(0)));
        Assert.Throws<InvalidOperationException>(() => list.RemoveRandomElement(new Scripted(0)));
        Assert.Throws<ArgumentException>(() => list.AddElementWithWeight("never", 0));
    }

    [Fact]
    public void The_lightest_and_heaviest_elements_keep_their_places()
    {
        static WeightedRandomList<int> Weights(params int[] weights)
        {
            var list = new WeightedRandomList<int>();
            Array.ForEach(weights, weight => list.AddElementWithWeight(weight, weight));
            return list;
        }

        Assert.Equal([5, 3], Weights(5, 3).GetLowestWeightElementsWithCount(2));
        Assert.Equal([1, 3], Weights(5, 3, 1).GetLowestWeightElementsWithCount(2));
        Assert.Equal([7], Weights(2, 7, 7).GetHighestWeightElementsWithCount(1));
        Assert.Equal([2], Weights(2).GetHighestWeightElementsWithCount(3));
    }

    [Fact]
    public void Random_numbers_stay_inside_their_bounds()
    {
        var last = new Scripted(1 - (1 / 4294967296.0));

        Assert.Equal((0, 5, 8), (last.Next(0, 1), last.Next(5, 5), last.Next(-9, 9)));
        Assert.Equal(int.MaxValue - 1, last.Next());
        Assert.Equal(int.MinValue, new Scripted(0).Next(int.MinValue, int.MaxValue));
        using var random = new CryptoRandom();
        Assert.Equal(Enumerable.Range(1, 9), Enumerable.Range(1, 9).ToList().RandomizedCopy(random).Order());
    }

    [Theory]
    [InlineData("Cards/a.b.c", "c", "Cards/a.b", "a.b.c")]
    [InlineData("plain", null, "plain", "plain")]
    [InlineData("folder\\", null, "folder\\", "")]
    [InlineData("end.", "", "end.", "end.")]
    public void Paths_come_apart(string path, string? extension, string without, string last) =>
        Assert.Equal((extension, without, last), (path.PathExtension(), path.RemoveExtension(), path.LastPathComponent()));

    [Fact]
    public void Names_are_split_cut_and_checked()
    {
        Assert.Equal(("Card", 12), "Card12".SplitNameAndNumber());
        Assert.Throws<FormatException>(() => "Card".SplitNameAndNumber());
        Assert.Equal(("abc...", "abcd", null), ("abcd".Truncate(3), "abcd".Truncate(4), "".Truncate(3)));
        Assert.True("a\nb".HasDisallowedCharacters());
        Assert.False("a\nb".HasDisallowedCharacters(allowNewLines: true));
    }

    /// <summary>Draws one given fraction of the range, for ever.</summary>
    private sealed class Scripted(double fraction) : CryptoRandom
    {
        public override void GetBytes(byte[] data) =>
            BinaryPrimitives.WriteUInt32LittleEndian(data, (uint)Math.Ceiling(fraction * 4294967296.0));
    }
}
