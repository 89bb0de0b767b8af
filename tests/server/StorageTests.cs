using Duskmere;
using Nightlore.Server;
using Xunit;

namespace Nightlore.Tests;

/// <summary>Transactions run at the same time, yet each sees and changes the world as if it were alone.</summary>
public sealed class StorageTests : IDisposable
{
    private readonly DirectoryInfo data = Directory.CreateTempSubdirectory("world");
    private readonly WorldFile file;

    public StorageTests() => file = new(Path.Combine(data.FullName, "world.db"));

    public void Dispose()
    {
        file.Dispose();
        data.Delete(recursive: true);
    }

    [Fact]
    public async Task Nothing_is_lost_when_many_change_the_same_at_once()
    {
        var alone = 0;
        using var everybody = new Barrier(8);
        // The threads wait for each other, so that all eight must run at once, on a machine with fewer cores, too.
        var atOnce = new ParallelOptions { MaxDegreeOfParallelism = 8, CancellationToken = TestContext.Current.CancellationToken };
        await Parallel.ForAsync(0, 8, atOnce, async (one, _) =>
        {
            for (var i = 0; i < 50; i++)
            {
                if (await TryAsync(x => Count(x, one, meetsOthers: i == 0)) is not null)
                    continue;
                Interlocked.Increment(ref alone);
                using var world = await file.OpenExclusiveAsync();
                Count(world, one, meetsOthers: false);
                world.Commit();
            }
        });

        using var after = file.Open();
        Assert.Equal((400, 400), (after.Get<Counts>("all")["steps"], after.ValueIn("steps", "all")));
        Assert.Equal(Enumerable.Repeat(50L, 8), after.Top("by walker", 10).Select(x => x.Value));
        Assert.True(alone > 0, "Nobody has ever met anybody, so nothing was tested.");

        void Count(World world, int one, bool meetsOthers)
        {
            var steps = world.Get<Counts>("all");
            if (meetsOthers)
                everybody.SignalAndWait(TestContext.Current.CancellationToken);
            steps["steps"] = steps.GetValueOrDefault("steps") + 1;
            world.Store("all", steps);
            world.Enter("steps", "all", (world.ValueIn("steps", "all") ?? 0) + 1);
            world.Enter("by walker", $"{one}", (world.ValueIn("by walker", $"{one}") ?? 0) + 1);
        }
    }

    [Theory]
    [InlineData("a thing", false)]
    [InlineData("a thing that was not there", false)]
    [InlineData("all things of a kind", false)]
    [InlineData("a list", false)]
    [InlineData("a place in a list", false)]
    [InlineData("other things", true)]
    public async Task Only_who_relies_on_what_has_changed_runs_again(string read, bool isStored)
    {
        Assert.NotNull(await TryAsync(x => x.Store("me", new Counts { ["gold"] = 1 }, "purse")));
        WorldChanges late;
        using (var world = file.Open())
        {
            Assert.NotNull(await TryAsync(x =>
            {
                x.Store("me", new Counts { ["gold"] = 2 }, "purse");
                x.Store("me", new Counts(), "bag");
                x.Enter("rich", "me", 2);
            }));

            // The transaction still sees everything as it was when it began.
            var seen = read switch
            {
                "a thing" => world.Find<Counts>("me", "purse")!["gold"],
                "a thing that was not there" => world.Get<Counts>("me", "bag").Count + 1,
                "all things of a kind" => world.All<Counts>("me").Count,
                "a list" => world.Top("rich", 10).Count + 1,
                "a place in a list" => world.ValueIn("rich", "me") ?? 1,
                _ => world.Get<Counts>("other", "purse").Count + world.Top("poor", 10).Count + 1,
            };
            Assert.Equal(1, seen);
            world.Store("judge", new Counts());
            late = world.Take();
        }
        Assert.Equal(isStored, await file.CommitAsync(late) is not null);
    }

    /// <summary>Coins move from player to player all the time, and every reader finds the same total.</summary>
    [Fact]
    public async Task Everybody_sees_the_world_of_one_moment()
    {
        string[] people = [.. Enumerable.Range(0, 6).Select(static x => $"{x}")];
        await file.DoAsync(world =>
        {
            foreach (var one in people)
                Give(world, one, 100);
            return world.Take();
        });
        await Parallel.ForAsync(0, 8, TestContext.Current.CancellationToken, async (one, _) =>
        {
            var random = new Random(one);
            for (var i = 0; i < 150; i++)
            {
                await file.DoAsync(world =>
                {
                    Give(world, people[random.Next(people.Length)], -1);
                    Give(world, people[random.Next(people.Length)], 1);
                    return world.Take();
                });
                var way = i % 4;
                long sum = 0;
                await file.DoAsync(world =>
                {
                    sum = people.Sum(x => way switch
                    {
                        0 => world.Find<Counts>(x)!["coins"],
                        1 => world.See<Counts>(x)!["coins"],
                        2 => world.All<Counts>(x).Values.Sum(static y => y["coins"]),
                        _ => world.ValueIn("rich", x)!.Value,
                    });
                    return null;
                });
                Assert.Equal(600, sum);
            }
        });

        static void Give(World world, string to, long coins)
        {
            var purse = world.Get<Counts>(to);
            purse["coins"] = purse.GetValueOrDefault("coins") + coins;
            world.Store(to, purse);
            world.Enter("rich", to, purse["coins"]);
        }
    }

    /// <summary>Reads come from memory, not from the file, and must still reflect everything that was stored, moved and deleted.</summary>
    [Fact]
    public async Task Whoever_looks_finds_what_was_stored_last()
    {
        var random = new Random(7);
        var (things, places) = (new Dictionary<(string Owner, string Key), long>(), new Dictionary<string, long>());
        for (var i = 0; i < 1500; i++)
        {
            var (owner, key, value) = ($"{random.Next(5)}", $"{random.Next(4)}", (long)random.Next(6));
            switch (random.Next(8))
            {
                case 0:
                    await ChangeAsync(x => x.Delete<Counts>(owner, key));
                    things.Remove((owner, key));
                    break;
                case 1:
                    await ChangeAsync(x => x.Leave("rich", owner));
                    places.Remove(owner);
                    break;
                case 2:
                    await ChangeAsync(x => x.LeaveAllLists(owner));
                    places.Remove(owner);
                    break;
                case < 5:
                    await ChangeAsync(x => x.Enter("rich", owner, value));
                    places[owner] = value;
                    break;
                default:
                    await ChangeAsync(x => x.Store(owner, new Counts { ["coins"] = value }, key));
                    things[(owner, key)] = value;
                    break;
            }
            file.Read(world =>
            {
                Assert.Equal(things.TryGetValue((owner, key), out var coins) ? coins : null, world.See<Counts>(owner, key)?["coins"]);
                Assert.Equal(things.Keys.Where(x => x.Owner == owner).Select(static x => x.Key).Order(), world.SeeAll<Counts>(owner).Keys.Order());
                string[] ranking =
                    [.. places.OrderByDescending(static x => x.Value).ThenBy(static x => x.Key, StringComparer.Ordinal).Select(static x => x.Key)];
                Assert.Equal(ranking, world.Top("rich", 10).Select(static x => x.Member));
                Assert.Equal(ranking, world.Near("rich", value, 20).Select(static x => x.Member));
                Assert.Equal(Array.IndexOf(ranking, owner) is >= 0 and var above ? above + 1 : null, world.RankIn("rich", owner));
                return true;
            });
        }

        Task<long> ChangeAsync(Action<World> change) => file.DoAsync(world =>
        {
            change(world);
            return world.HasChanges ? world.Take() : null;
        });
    }

    /// <summary>Two transactions never have the same object, and none sees changes that another one didn't store.</summary>
    [Fact]
    public async Task A_large_record_is_passed_on_to_one_and_read_anew_by_the_others()
    {
        WarBook? left = null;
        for (var period = 1; period < 3; period++)
            Assert.NotNull(await TryAsync(x => x.Store("1", left = new() { Period = (x.Find<WarBook>("1")?.Period ?? 0) + 1 })));
        using (World one = file.Open(), other = file.Open())
        {
            var taken = one.Find<WarBook>("1")!;
            Assert.Same(left, taken);
            taken.Period = 99;
            Assert.Equal(2, other.Find<WarBook>("1")!.Period);
        }
        using World later = file.Open(), last = file.Open();
        var found = later.Find<WarBook>("1")!;
        Assert.Equal(2, found.Period);
        later.PutBack(found);
        Assert.Same(found, last.Find<WarBook>("1"));
    }

    /// <summary>Messages are deleted by their number and by the days on which players wrote, so that a clock that was once far ahead deletes none.</summary>
    [Fact]
    public async Task What_was_said_stays_until_enough_has_been_said_since()
    {
        const long Day = Constants.SECONDS_IN_DAY;
        await using var open = await OpenWorld.CreateAsync(new(WorldContent.FindFolder()));
        Assert.Equal([0, 1, 40, 2], Say(0, 1, 40, 2));
        Assert.Equal([1, 40, 2, 3, 4], Say(3, 4)[^5..]);
        Assert.Equal([3, 4, 5, 5, 5, 5], Say(5, 5, 5, 5));

        byte[] Say(params byte[] days)
        {
            foreach (var day in days)
            {
                open.World.AddToHistory("room", "", [day], most: 6, at: day * Day, seconds: 3 * Day);
                open.World.Commit();
                open.World.BeginAgain();
            }
            return [.. open.World.History("room").Select(static x => x[0])];
        }
    }

    [Fact]
    public async Task A_rank_counts_what_the_same_call_has_changed()
    {
        Assert.NotNull(await TryAsync(static x =>
        {
            foreach (var (name, value) in new[] { ("a", 50), ("b", 40), ("c", 30), ("d", 20) })
                x.Enter("rich", name, value);
        }));
        Assert.NotNull(await TryAsync(static x =>
        {
            x.Enter("rich", "d", 40);
            Assert.Equal((1, 2, 3, 4), (x.RankIn("rich", "a"), x.RankIn("rich", "b"), x.RankIn("rich", "d"), x.RankIn("rich", "c")));
            x.Enter("rich", "a", 10);
            x.Enter("rich", "new", 60);
            Assert.Equal((1, 2, 3, 4, 5),
                (x.RankIn("rich", "new"), x.RankIn("rich", "b"), x.RankIn("rich", "d"), x.RankIn("rich", "c"), x.RankIn("rich", "a")));
            x.LeaveAllLists("new");
            x.LeaveAllLists("b");
            Assert.Equal((1, null), (x.RankIn("rich", "d"), x.RankIn("rich", "b")));
        }));
    }

    [Fact]
    public void However_many_lists_are_ranked_those_in_use_stay_in_memory()
    {
        var (first, used) = (file.FindRanking("first"), file.FindRanking("used"));
        for (var i = 0; i < 500; i++)
        {
            Assert.NotNull(file.FindRanking($"{i}"));
            Assert.Same(used, file.FindRanking("used"));
        }
        Assert.NotSame(first, file.FindRanking("first"));
    }

    /// <summary>The job that is just running still counts as planned, so that the changes plan no other one.</summary>
    [Theory]
    [InlineData("somebody before")]
    [InlineData(null)]
    public async Task Teams_that_change_while_the_war_takes_up_others_wait_for_another_look(string? before)
    {
        Assert.NotNull(await TryAsync(x =>
        {
            x.Plan<WarChanges>("1", 0);
            if (before is not null)
                WarChanges.Plan(before, 1, x, 0);
        }));
        WorldChanges look;
        using (var world = file.Open())
        {
            world.Cancel<WarChanges>("1");
            new WarChanges()
                .Run(new(world, new(WorldContent.FindFolder()), WorldKey.Open(Path.Combine(data.FullName, "world.key")), Chance.Secure, null), "1", 0);
            look = world.Take();
        }
        Assert.NotNull(await TryAsync(static x => WarChanges.Plan("somebody", 1, x, 0)));
        await file.CommitAsync(look);

        using var after = file.Open();
        Assert.True(after.IsPlanned<WarChanges>("1"));
    }

    /// <returns>Null if the transaction has to run again.</returns>
    private async Task<long?> TryAsync(Action<World> work)
    {
        WorldChanges changes;
        using (var world = file.Open())
        {
            work(world);
            changes = world.Take();
        }
        return await file.CommitAsync(changes);
    }
}
