using System.Net;
using Duskmere;
using Nightlore.Server;
using Xunit;

namespace Nightlore.Tests;

public sealed class ContentFileTests
{
    [Fact]
    public async Task Every_file_that_the_table_lists_is_there()
    {
        await using var world = await TestWorld.StartAsync();
        var times = CommonUtils.Deserialize<Dictionary<string, long>>(await ReadAsync(world, "Prd6/LastWrites.json"))!;
        Assert.Contains("Monster.json", times.Keys);
        Assert.Contains("Shards.json", times.Keys);
        foreach (var (file, time) in times)
        {
            Assert.True(time > 0);
            Assert.NotEmpty(await ReadAsync(world, file == "Shards.json" ? file : $"Prd6/{file}"));
        }
    }

    [Theory]
    [InlineData("Server/Packages.json")]
    [InlineData("Prd6/..%2fServer/Packages.json")]
    [InlineData("..%2f..%2fREADME.md")]
    [InlineData("%2fetc%2fpasswd")]
    [InlineData("Prd6/Nothing.json")]
    [InlineData("")]
    public async Task Nothing_else_is_given_out(string path)
    {
        await using var world = await TestWorld.StartAsync();
        using var answer = await world.GetAsync($"content/{path}");
        Assert.Equal(HttpStatusCode.NotFound, answer.StatusCode);
    }

    /// <summary>Otherwise, after an update beside it, games would follow rules by which it doesn't decide.</summary>
    [Fact]
    public async Task A_server_gives_out_what_it_read_at_its_start()
    {
        const string Chats = "Prd6/HomeScreenChat.json", Times = "Prd6/LastWrites.json";
        var content = Directory.CreateTempSubdirectory("content");
        try
        {
            foreach (var file in Directory.GetFiles(WorldContent.FindFolder(), "*.json", SearchOption.AllDirectories))
            {
                var copy = Path.Combine(content.FullName, Path.GetRelativePath(WorldContent.FindFolder(), file));
                Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
                File.Copy(file, copy);
            }
            // An editor's own note about a file that it has open.
            await using var note = new FileStream(Path.Combine(content.FullName, "Server", ".#Shops.json"), FileMode.Create, FileAccess.Write, FileShare.None);
            Func<ServerOptions, ServerOptions> there = x => x with { Content = content.FullName };
            await using var world = await TestWorld.StartAsync(there);
            var before = (await ReadAsync(world, Chats), await ReadAsync(world, Times));
            await File.WriteAllTextAsync(Path.Combine(content.FullName, Chats), "{}", TestContext.Current.CancellationToken);
            Assert.Equal(before, (await ReadAsync(world, Chats), await ReadAsync(world, Times)));

            await world.RestartAsync(there);
            Assert.Equal("{}", await ReadAsync(world, Chats));
            Assert.NotEqual(before.Item2, await ReadAsync(world, Times));
        }
        finally
        {
            content.Delete(recursive: true);
        }
    }

    [Fact]
    public void The_server_decides_by_all_parts_of_a_file_as_games_do()
    {
        var folder = Directory.CreateTempSubdirectory("content");
        try
        {
            foreach (var (file, text) in new[] { ("Prd6/Clusters", "Long"), ("Prd6/Clusters.Extra", "Short"),
                ("Server/Packages", "Tea"), ("Server/Packages.Extra", "Cake") })
            {
                Directory.CreateDirectory(Path.Combine(folder.FullName, Path.GetDirectoryName(file)!));
                File.WriteAllText(Path.Combine(folder.FullName, $"{file}.json"), $$$"""{"{{{text}}}": {}}""");
            }
            var content = new WorldContent(folder.FullName);
            Assert.Equal(["Long", "Short"], content.Clusters.Keys);
            Assert.Equal("""{"Long":{},"Short":{}}""", content.FindText("Prd6/Clusters.json"));
            Assert.Equal(["Tea", "Cake"], content.Packages.Keys);
        }
        finally
        {
            folder.Delete(recursive: true);
        }
    }

    [Fact]
    public async Task Packages_come_with_all_that_they_include()
    {
        await using var world = await TestWorld.StartAsync();
        var player = await world.CreatePlayerAsync();
        var packages = (await player.SendAsync<PackageResponse>(new PackageRequest { Pkgs = ["LoginWeekend", "Nothing"] })).Incidentals.Packages!;
        var weekend = Assert.Single(packages).Value;
        Assert.Equal((20000, 50, 10), (weekend.Currency!["Gold"], weekend.Currency["FStones"], weekend.ImproveItems![ImproveItemName.LimBreakFruit]));
    }

    /// <summary>Otherwise a misspelt name would only be noticed when a player gets the package.</summary>
    [Fact]
    public void Every_package_and_the_new_players_things_are_in_the_catalogues()
    {
        var content = new WorldContent(WorldContent.FindFolder());
        foreach (var payout in content.Packages.Keys.Select(content.Payout).Append(content.Start.Belongings))
        {
            string[] names = [.. payout.Mobs ?? [], .. payout.PostCards ?? [], .. payout.Accessories ?? [], .. payout.SubAccessories ?? [],
                .. payout.Spirits ?? [], .. payout.Gems?.Keys.ToArray() ?? []];
            Assert.All(names, x => Assert.NotNull(content.Catalogues.Find(x)));
        }
        foreach (var (name, start) in content.Start.Characters)
        {
            var character = start.Dress(name);
            character.CacheAllSingletonsIfNeeded(content.Catalogues);
            Assert.Equal(character.Monster!.Element, (character.PostCard?.PostCard ?? new() { Element = character.Monster.Element }).Element);
            Assert.Equal(character.Monster.AccessoryType, (character.MainAccessory?.Accessory ?? new() { Type = character.Monster.AccessoryType }).Type);
        }
        Assert.All(content.LoginCalendar.Beginners.Concat(content.LoginCalendar.Everybody), x => Assert.Contains(x, content.Packages.Keys));
    }

    /// <summary>A running game restarts for a new list of wars.</summary>
    [Fact]
    public void A_list_of_wars_lasts_for_years_and_ends_after_the_next_one_is_there()
    {
        var content = new WorldContent(WorldContent.FindFolder());
        var days = Enumerable.Range(0, 7300).Select(static x => new DateTimeOffset(2026, 1, 1, 0, 0, 0, TimeSpan.Zero).AddDays(x).ToUnixTimeSeconds())
            .ToLookup(x => WarCalendar.CountLists(content, x));
        Assert.InRange(days.Count, 2, 5);
        foreach (var day in days.SelectMany(static x => x.Where((_, i) => i % 30 == 0)))
        {
            var list = WarCalendar.ListWars(content, day).ClusterWarSchedule!;
            Assert.True(list[0].StartUTX <= Math.Max(day, content.ClientConfig.ClusterWarSchedule![0].StartUTX));
            Assert.True(list[^1].StartUTX > days[WarCalendar.CountLists(content, day)].Max() + 7 * Constants.SECONDS_IN_DAY);
        }
    }

    private static async Task<string> ReadAsync(TestWorld world, string file)
    {
        using var answer = await world.GetAsync($"content/{file}");
        Assert.Equal(HttpStatusCode.OK, answer.StatusCode);
        return await answer.Content.ReadAsStringAsync();
    }
}
