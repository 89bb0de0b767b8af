using System.Diagnostics;
using System.Globalization;
using Autofac;
using Brindle;
using Brindle.Battle;
using Duskmere;
using Microsoft.AspNetCore.Http;
using Nightlore.Engine;
using Nightlore.Server;

namespace Nightlore.Bench;

/// <summary>Measures the game of a player who owns much: from the start to the sorted list of characters.</summary>
public static class PlayerFigures
{
    private const int Characters = 500;
    private const int Items = 2000;

    public static void Run()
    {
        var folder = Directory.CreateTempSubdirectory("player-figures").FullName;
        var server = Task.Run(() => WorldServer.StartAsync(new()
        {
            Data = Path.Combine(folder, "world"),
            Around = (http, next) => AnswerAsync(http, next, folder)
        })).GetAwaiter().GetResult();
        try
        {
            // The first start creates the account and fetches all content. The second one warms up the program.
            for (var start = 0; start < 3; start++)
                Start(server.Address, folder, measure: start == 2);
        }
        finally
        {
            server.DisposeAsync().AsTask().GetAwaiter().GetResult();
            Directory.Delete(folder, recursive: true);
        }
    }

    private static void Start(string world, string folder, bool measure)
    {
        using var host = new Host();
        TypeRegistry.Add(typeof(GameLifetimeScope).Assembly);
        Engine.ContentFolder.Use(host, Engine.ContentFolder.Find());
        host.Part<DataFolder>().Path = Path.Combine(folder, "device");
        host.Part<CloudFolder>().Path = Path.Combine(folder, "cloud");
        host.Part<WorldAddress>().Address = world;
        host.Part<ApplicationInfo>().WritesLog = false;
        host.Part<GameLog>().Logger.Output = static _ => { };

        var watch = Stopwatch.StartNew();
        var builder = new ContainerBuilder();
        ObjectCopier.Copy(host.Part<TemplateLibrary>().Get("StartUp/Boot")).GetComponent<GameLifetimeScope>()!.Configure(builder);
        using var services = builder.Build();
        var queue = new StartUpQueue(static (_, _) => { });
        var ready = queue.RunAsync(services.Resolve<IReadOnlyList<IGameEntryPointInitializerAsync>>(), default);
        while (!ready.IsCompleted)
            host.Step();
        if (!ready.Result)
            throw new InvalidOperationException($"The start failed: {string.Join(", ", queue.Failed)}");
        if (!measure)
            return;

        var player = services.Resolve<PlayerDataService>();
        Print($"start to ready, {player.MonsterData.Count} characters, {player.AccessoryData.Count} accessories", watch.Elapsed);
        Measure.Print("an amount, with two open transactions", CountGold(services.Resolve<PlayerInventoryProvider>()));
        SortCharacters(services, player);
    }

    private static Action CountGold(PlayerInventoryProvider inventory)
    {
        foreach (var purpose in new[] { "level up", "gems" })
            inventory.BeginTransaction(purpose).ReturnAmount("Currencies", "Gold", 100);
        return () => inventory.GetAmount("Currencies", "Gold");
    }

    private static void SortCharacters(IContainer services, PlayerDataService player)
    {
        var catalogues = services.Resolve<NLMultiModelContainerProvider>();
        // The content has fewer characters than this player, so some occur more than once.
        foreach (var character in player.MonsterData.Values)
            character.ModelType = character.ModelType.Split('#')[0];
        var filter = new MonsterInstanceDetailsCollectionSortFilter
        {
            RarityFilter = new(MonsterRarityFlags.SR | MonsterRarityFlags.SSR),
            ElementFilter = new(ElementFlags.Light)
        };
        MonsterInstanceDetails[] known = [.. player.MonsterData.Values.Select(x => MonsterInstanceDetails.Get(x, catalogues, player.Rank))];
        Measure.Print($"wrap {known.Length} characters and sort them by power",
            () => player.MonsterData.Values.Select(x => MonsterInstanceDetails.Get(x, catalogues, player.Rank))
                .ToList().Sort(MonsterInstanceDetails.CreateDefaultSorter()));
        Measure.Print("sort them again", () => known.ToList().Sort(MonsterInstanceDetails.CreateDefaultSorter()));
        Measure.Print("filter them by rarity and element", () => filter.FilterList([.. known]));
    }

    /// <summary>Replaces the server's answer about the player's collection with a large one.</summary>
    private static async Task AnswerAsync(HttpContext http, Func<Task> next, string folder)
    {
        var save = Path.Combine(folder, "device", "save.json");
        if (!http.Request.Path.Value!.EndsWith(nameof(CollectionItemsRequest), StringComparison.Ordinal) || !File.Exists(save))
        {
            await next();
            return;
        }
        var uid = CommonUtils.Deserialize<LocalSaveData>(await File.ReadAllTextAsync(save))!.Uid!;
        await http.Response.Body.WriteAsync(CommonUtils.SerializeBinary(new CollectionItemsResponse { Incidentals = CollectionOf(uid) }));
    }

    private static Incidentals CollectionOf(string uid)
    {
        var content = new Duskmere.ContentFolder(Path.Combine(Engine.ContentFolder.Find(), "data", "Prd6"));
        string[] names = [.. content.GetAll<Monster>().Where(static x => x.Visible).Select(static x => x.Name)];
        string[] rings = [.. content.GetAll<Accessory>().Select(static x => x.Name)];
        var collection = new Incidentals();
        for (var i = 0; i < Characters; i++)
        {
            collection.AddMob(uid, $"{names[i % names.Length]}#{i}", new()
            {
                ModelType = names[i % names.Length],
                Xp = Tables.CharXpAtLevel(i % 25 + 1),
                Awakening = i % 5,
                PostCard = new() { ModelType = "PCAshmere", Gems = ["GemEmber3", "", "GemTide1"] },
                MainAccessory = new() { ModelType = "DragonRing", ID = $"m{i}", BattleStatTrackIndex = 5 },
                SubAccessories = [new() { ModelType = "DragonPerf", ID = $"p{i}" }, new() { ModelType = "DragonBroc", ID = $"b{i}" }],
                Spirit = [new() { ModelType = "SpiritCandleR3", ID = $"s{i}" }, null, null],
            });
        }
        for (var i = 0; i < Items; i++)
            collection.AddAccessory(uid, $"a{i}", new() { ModelType = rings[i % rings.Length], ID = $"a{i}" });
        return collection;
    }

    private static void Print(string what, TimeSpan time) =>
        Console.WriteLine(string.Create(CultureInfo.InvariantCulture, $"  {what,-56} {time.TotalMilliseconds,9:0.00} ms"));
}
