/*
 * Covers small general helpers: comparer chains, filters, the indexed set, searches, easing and
 * damping, text checks, JSON and the pool of text builders. Most tests compare a few worked
 * values. The indexed set is instead driven by random steps next to a plain dictionary that must
 * agree after each one. The tests share no fields and can be read separately.
 */
using Brindle;
using CsCheck;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Models;

public sealed class ModelTests
{
    /// <summary>
    /// The direction is part of the value but not of the type, which lets the test add the same
    /// kind of key twice with opposite directions.
    /// </summary>
    private readonly record struct ByFirst(bool Ascending) : IComparer<(int, int)>
    {
        public int Compare((int, int) x, (int, int) y) => Ascending ? x.Item1 - y.Item1 : y.Item1 - x.Item1;
    }

    private readonly record struct BySecond : IComparer<(int, int)>
    {
        public int Compare((int, int) x, (int, int) y) => x.Item2 - y.Item2;
    }

    [Fact]
    public void A_chain_of_keys_decides_by_the_first_difference_and_keys_can_move()
    {
        var chain = MultiComparer<(int, int)>.Create(new ByFirst(true));
        chain.AddComparer(new BySecond());
        Assert.True(chain.Compare((1, 2), (2, 1)) < 0);
        Assert.True(chain.Compare((1, 2), (1, 1)) > 0);

        // A key of a type already in the chain replaces the old one, so the count stays 2. First
        // values now sort downwards, which puts (1, 2) after (2, 1).
        chain.AddComparer(new ByFirst(false));
        Assert.Equal(2, chain.Count);
        Assert.True(chain.Compare((1, 2), (2, 1)) > 0);

        Assert.True(chain.TryPopComparer<BySecond>(out var second));
        // With the second value in front, 2 against 3 decides before the descending first value is
        // asked.
        chain.InsertComparer(0, second);
        Assert.True(chain.Compare((1, 2), (2, 3)) < 0);
        chain.Invert(true);
        Assert.True(chain.Compare((1, 2), (2, 3)) > 0);
        Assert.Throws<ArgumentOutOfRangeException>(() => chain.InsertComparer(2, new BySecond()));
    }

    private sealed class Odd : ICollectionFilter<int>
    {
        public bool IsIncluded(int value) => value % 2 != 0;
    }

    [Fact]
    public void Filters_combine_and_keep_the_order()
    {
        var values = new List<int> { 5, 4, 3, 12, 1 };
        // A value must be odd and its third, cut to a whole number, must be odd too. 5 and 3 both
        // give 1 and stay, 1 gives 0 and goes, and 4 and 12 fail the first filter.
        var filter = new MultiFilter<int>(new Odd(), ValueSelectFilter.Create<int, int>(x => x / 3, new Odd()));
        filter.FilterList(values);
        Assert.Equal([5, 3], values);
        Assert.Equal([1, 3], CollectionFilterUtility.AllFilteredItems(new Odd(), [1, 2, 3]));
        Assert.Equal([1, 2], CollectionFilterUtility.AllFilteredItems(null, new[] { 1, 2 }));
    }

    /// <summary>After any changes to the set, the enabled members come first and every position is known.</summary>
    [Fact]
    public void An_indexed_set_agrees_with_a_plain_ledger() =>
        Gen.Select(Gen.Int[0, 7], Gen.Int[0, 9]).List[0, 60].Sample(steps =>
        {
            var set = new IndexedSet<int>();
            // Maps each member to whether it is enabled. In the set, Count covers the enabled
            // members and Capacity covers all of them.
            var ledger = new Dictionary<int, bool>();
            foreach (var (step, item) in steps)
            {
                switch (step)
                {
                    // Adding a member that is already there sets its state anew, as the ledger
                    // does.
                    case 0: set.AddUnique(item); ledger[item] = true; break;
                    case 1: set.AddUnique(item, false); ledger[item] = false; break;
                    case 2: Assert.Equal(ledger.Remove(item), set.Remove(item)); break;
                    // The ledger follows just when the set reports a change, because an item that
                    // is no member must not get in this way.
                    case 3: if (set.EnableItem(item)) ledger[item] = true; break;
                    case 4: if (set.DisableItem(item)) ledger[item] = false; break;
                    case 5:
                        set.RemoveAll(x => x % 4 == item % 4);
                        foreach (var gone in ledger.Keys.Where(x => x % 4 == item % 4).ToArray())
                            ledger.Remove(gone);
                        break;
                    // Writing to a position swaps the member there for another, which stays
                    // enabled. An item the set already holds is left out, since members are
                    // unique.
                    case 6 when set.Count > 0 && !set.Contains(item):
                        ledger.Remove(set[0]);
                        set[0] = item;
                        ledger[item] = true;
                        break;
                    case 7:
                        // Sorting runs over enabled and disabled members together while Count
                        // stays the same, so the lowest values end up enabled. With 7 and 2
                        // enabled and 1 disabled, 1 and 2 are enabled afterwards.
                        set.Sort((x, y) => x - y);
                        var order = ledger.Keys.Order().ToArray();
                        for (var i = 0; i < order.Length; i++)
                            ledger[order[i]] = i < set.Count;
                        break;
                }
                // Both sides are sorted, because the order among the enabled members is not
                // promised.
                Assert.Equal(ledger.Where(x => x.Value).Select(x => x.Key).Order(), Enumerable.Range(0, set.Count).Select(x => set[x]).Order());
                Assert.Equal(ledger.Count, set.Capacity);
                var members = new int[set.Capacity];
                set.CopyTo(members, 0);
                // The copy holds the disabled members too, and each must lie where IndexOf says.
                Assert.All(ledger.Keys, x => Assert.Equal(x, members[set.IndexOf(x)]));
            }
        });

    [Fact]
    public void Searches_find_the_place_and_both_ends_of_a_run()
    {
        int[] values = [1, 3, 5, 5, 5, 9];
        // Compares the value at an index with the sought one. The searches expect the opposite
        // direction, hence the minus signs below.
        Func<int, int> Seek(int sought) => i => values[i].CompareTo(sought);
        Assert.Equal((2, 4), (CollectionsSearch.LowerBoundSearch(0, 6, i => -Seek(5)(i)), CollectionsSearch.UpperBoundSearch(0, 6, i => -Seek(5)(i))));
        // 4 is missing and would belong at index 2, so the result is the complement of 2.
        // LowerBoundSearch answers a miss with -1 instead.
        Assert.Equal(~2, CollectionsSearch.BinarySearch(0, 6, i => 4.CompareTo(values[i])));
        Assert.Equal(-1, CollectionsSearch.LowerBoundSearch(0, 6, i => 4.CompareTo(values[i])));
        Assert.Equal(-2128831035, Hashing.FNV1a(""));
        Assert.NotEqual(Hashing.FNV1a("ab"), Hashing.FNV1a("ba"));
    }

    [Fact]
    public void Every_curve_runs_from_0_to_1_and_is_found_by_its_name()
    {
        foreach (var name in Maths.Easing.Names)
        {
            var ease = Maths.Easing.ParseEasingFunction(name)!;
            // Exponential and elastic curves come close to their ends without quite meeting them,
            // as 2 to the power of -10 is about 0.00098, so they get a wider tolerance.
            Assert.Equal(0, ease(0), name.Contains("Expo") || name.Contains("Elastic") ? 1e-3 : 1e-6);
            Assert.Equal(1, ease(1), name.Contains("Expo") || name.Contains("Elastic") ? 1e-3 : 1e-6);
        }
        Assert.Equal(33, Maths.Easing.Names.Count);
        var curves = new List<Maths.Easing.EasingFunction>();
        // Blank and unknown names are skipped, and "outquad" adds no further curve. At 0.5 the two
        // that remain give 0.5 squared = 0.25 and 1 - 0.25 = 0.75.
        Maths.Easing.ParseEasingFunctionsFromStringList("InQuad, ,nothing, OutQuad,outquad", curves);
        Assert.Equal([0.25f, 0.75f], curves.Select(x => x(0.5f)));
    }

    [Fact]
    public void Springs_come_to_rest_at_their_target()
    {
        var (x, v) = (0f, 0f);
        // A time step of zero must leave position and speed untouched.
        Maths.Damping.SmoothSpring(ref x, ref v, 10, 0.2f, 0);
        Assert.Equal((0, 0), (x, v));
        var (y, w) = (0f, 0f);
        // 300 steps of a sixtieth are five seconds, long enough for both springs to settle.
        for (var i = 0; i < 300; i++)
        {
            Maths.Damping.SmoothSpring(ref x, ref v, 10, 0.2f, 1 / 60f);
            Maths.Damping.Spring(ref y, ref w, 10, 0, 2, 0.3f, 1 / 60f);
        }
        Assert.Equal(10, x, 1e-3);
        Assert.Equal(10, y, 1e-2);
        Assert.Equal(0.5, Maths.Damping.LinearEaseOut(0, 1, 0.3f, 0.3f), 1e-3);
        // The upper end is excluded, so 5 wraps to 0 and -1 to 4. An empty range returns the value
        // unchanged.
        Assert.Equal((4, 0, 7), (Maths.Wrap(-1, 0, 5), Maths.Wrap(5, 0, 5), Maths.Wrap(7, 3, 3)));
    }

    /// <summary>
    /// The length must lie between 1 and 9: "Lanterns" has 8 characters, "far too long" has 12.
    /// </summary>
    [Theory]
    [InlineData("Lanterns", true)]
    [InlineData(" x", false)]
    [InlineData("a#b", false)]
    [InlineData("a\nb", false)]
    [InlineData("", false)]
    [InlineData("far too long", false)]
    public void Names_that_players_type_are_checked(string text, bool isFine) =>
        Assert.Equal(isFine, TextValidation.ValidateUserText(text, 1, 9, allowNewLines: false, allowSingleBlank: false));

    [Theory]
    [InlineData("a <b>bold</b> word", true)]
    [InlineData("an empty pair <>", false)]
    public void Markup_is_seen(string text, bool isRich) => Assert.Equal(isRich, TextValidation.HasRichText(text));

    /// <summary>
    /// Full-width letters, digits and spaces are read as their plain forms, then blanks and line
    /// breaks are dropped. Upper and lower case stay as typed.
    /// </summary>
    [Fact]
    public void A_code_reads_as_it_looks() => Assert.Equal("AB1-2z", TextValidation.ReadCode(" ＡＢ１ -　2z\n"));

    private sealed record Shelf(string? Label, DayOfWeek Dusted);

    [Fact]
    public void Json_holds_every_member_and_enumerations_by_name()
    {
        var text = CustomJSON.Serialize(new Shelf(null, DayOfWeek.Friday));
        Assert.Equal("""{"Label":null,"Dusted":"Friday"}""", text);
        Assert.Equal(new Shelf(null, DayOfWeek.Friday), CustomJSON.Deserialize<Shelf>(text));
    }

    [Fact]
    public void A_text_builder_comes_back_empty_and_can_not_be_given_back_twice()
    {
        // The builder goes back with text still in it, so the pool has to empty it before it is
        // handed out again.
        using (StringBuilderPool.Get(out var builder))
            builder.Append("left over");
        var (first, second) = (StringBuilderPool.Get(), StringBuilderPool.Get());
        Assert.NotSame(first, second);
        Assert.Equal("", $"{first}{second}");
        // Were a second return accepted, two later callers could receive the same builder and
        // write into each other's text.
        StringBuilderPool.Release(first);
        Assert.Throws<InvalidOperationException>(() => StringBuilderPool.Release(first));
    }
}
