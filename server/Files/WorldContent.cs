using System.Collections.Concurrent;
using System.Globalization;
using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>The sample world's rules: the catalogues that the game has, too, and what only the server knows (the folder "Server").</summary>
public sealed class WorldContent(string folder, string playerStart = "PlayerStart")
{
    public const string Version = "Prd6";
    internal const string ClientConfigFile = "ClientConfig.json";

    private readonly Lazy<Dictionary<string, Package>> packages = new(() => ReadAll<Package>(folder, "Packages*.json"));
    private readonly Lazy<Dictionary<string, NewsOfWeek>> news = new(() => ReadAll<NewsOfWeek>(folder, "News*.json"));
    private readonly Lazy<Dictionary<string, ChestClient>> chests = new(() => ReadAll<ChestClient>(folder, "Chests*.json"));
    private readonly Lazy<Dictionary<string, SpecialRule>> specials = new(() => ReadAll<SpecialRule>(folder, "Specials*.json"));
    private readonly Lazy<Dictionary<int, ShardConfig>> shards = new(() => Read<Dictionary<int, ShardConfig>>(folder, "Shards.json"));
    private readonly Lazy<Dictionary<string, ClusterConfig>> clusters = new(() => Read<Dictionary<string, ClusterConfig>>(folder, $"{Version}/Clusters.json"));
    private readonly Lazy<ClientConfig> clientConfig = new(() => Read<ClientConfig>(folder, $"{Version}/{ClientConfigFile}"));
    private readonly Lazy<PlayerStart> start = new(() => Read<PlayerStart>(folder, $"Server/{playerStart}.json"));
    private readonly Lazy<LoginCalendar> loginCalendar = new(() => Read<LoginCalendar>(folder, "Server/LoginCalendar.json"));
    private readonly Lazy<Dictionary<RefillableCurrency, RefillableCurrencyConfig>> refills =
        new(() => Read<Dictionary<RefillableCurrency, RefillableCurrencyConfig>>(folder, "Server/Refills.json"));

    private readonly Lazy<NeighbourRules> neighbours = new(() => Read<NeighbourRules>(folder, "Server/Neighbours.json"));
    private readonly Lazy<MissionRules> missions = new(() => Read<MissionRules>(folder, "Server/Missions.json"));
    private readonly Lazy<SummonRules> summons = new(() => Read<SummonRules>(folder, "Server/Summons.json"));
    private readonly Lazy<List<RelationshipClient>> relationships = new(() => Read<List<RelationshipClient>>(folder, "Server/Relationships.json"));
    private readonly Lazy<List<EventFamilyClient>> seasons = new(() => Read<List<EventFamilyClient>>(folder, "Server/Seasons.json"));
    private readonly Lazy<EventRules> events = new(() => Read<EventRules>(folder, "Server/Events.json"));
    private readonly Lazy<ArenaRules> arena = new(() => Read<ArenaRules>(folder, "Server/Arena.json"));
    private readonly Lazy<BadWords[]> badWords = new(() => ReadBadWords(Path.Combine(folder, "..", "BadWordLists")));

    private readonly Lazy<string> edition = new(() => string.Create(
        CultureInfo.InvariantCulture, $"{typeof(Tables).Module.ModuleVersionId.ToString()[..8]}-{Directory.GetFiles(Path.Combine(folder, Version)).Max(File.GetLastWriteTimeUtc):yyMMddHHmmss}"));

    private readonly ConcurrentDictionary<Type, object> kept = new();
    private long? battleEdition;

    public string Folder { get; } = folder;

    /// <summary>Changes with the shared rules and the catalogues: what was reckoned from them has to be reckoned anew.</summary>
    public string Edition => edition.Value;

    /// <summary>Of the catalogues by which this server decides fights.</summary>
    public long BattleEdition => battleEdition ??= BattleCatalogues.EditionOf(ReadWriteTimes());

    public ContentFolder Catalogues { get; } = new(Path.Combine(folder, Version));
    public IReadOnlyDictionary<int, ShardConfig> Shards => shards.Value;
    public IReadOnlyDictionary<string, ClusterConfig> Clusters => clusters.Value;
    public ClientConfig ClientConfig => clientConfig.Value;
    public IReadOnlyDictionary<string, Package> Packages => packages.Value;
    public IReadOnlyDictionary<string, NewsOfWeek> News => news.Value;
    public IReadOnlyDictionary<string, ChestClient> Chests => chests.Value;
    public IReadOnlyDictionary<string, SpecialRule> Specials => specials.Value;
    public PlayerStart Start => start.Value;
    public LoginCalendar LoginCalendar => loginCalendar.Value;
    public IReadOnlyDictionary<RefillableCurrency, RefillableCurrencyConfig> Refills => refills.Value;

    public NeighbourRules Neighbours => neighbours.Value;
    public MissionRules Missions => missions.Value;
    public SummonRules Summons => summons.Value;
    public ArenaRules Arena => arena.Value;
    public IReadOnlyList<RelationshipClient> Relationships => relationships.Value;

    /// <summary>Of the main story, in the order in which they are read.</summary>
    public IReadOnlyList<EventFamilyClient> Seasons => seasons.Value;

    public EventRules Events => events.Value;

    public TowerRules Tower => Once(TowerRules.Read);

    /// <summary>Nobody climbs above it.</summary>
    public int HighestFloorOn(int shard) => Math.Min(Tower.Floors.Count, (int)Shards[shard].MaxConquestLevel);

    public Campus Campus => Once(static x =>
    {
        var campus = x.Catalogues.Read<Campus>(Duskmere.Campus.FileName);
        campus.NameRecords();
        return campus;
    });

    /// <summary>Of every language that has a list.</summary>
    public IReadOnlyList<BadWords> BadWords => badWords.Value;

    /// <summary>The nearest "content/data" above the program.</summary>
    public static string FindFolder()
    {
        for (var folder = new DirectoryInfo(AppContext.BaseDirectory); folder is not null; folder = folder.Parent)
        {
            var data = Path.Combine(folder.FullName, "content", "data");
            if (Directory.Exists(data))
                return data;
        }
        throw new DirectoryNotFoundException($"There is no folder content/data above {AppContext.BaseDirectory}.");
    }

    /// <summary>When each public file was changed last. By these the game knows which of its copies are still good.</summary>
    public Dictionary<string, long> ReadWriteTimes() =>
        new[] { Folder, Path.Combine(Folder, Version) }.SelectMany(static x => Directory.GetFiles(x, "*.json")).Where(static x => !SpreadFile.IsPart(x))
            .ToDictionary(static x => Path.GetFileName(x), static x => SpreadFile.PartsOf(x).Max(static part => new DateTimeOffset(File.GetLastWriteTimeUtc(part)).ToUnixTimeMilliseconds()));

    /// <summary>A file of rules for the server's features, such as "Server/Banners.json".</summary>
    public T Read<T>(string file) => Read<T>(Folder, file);

    /// <summary>For rules that many calls look at: they are read once. Nobody changes them.</summary>
    public T Once<T>(Func<WorldContent, T> read)
        where T : class =>
        (T)kept.GetOrAdd(typeof(T), static (_, x) => x.read(x.self), (self: this, read));

    /// <summary>All files of rules of one kind, such as "Shops*.json", as one.</summary>
    public Dictionary<string, T> ReadAll<T>(string pattern) => ReadAll<T>(Folder, pattern);

    /// <summary>What the package gives, with all that it includes.</summary>
    public PackagePayout Payout(string name)
    {
        var payout = new PackagePayout { RootPackage = name };
        Add(name, payout, []);
        return payout;
    }

    /// <summary>Days of the shard's own clock, numbered.</summary>
    public long DayOn(int shard, long now) => Math.DivRem(now + Offset(shard), Constants.SECONDS_IN_DAY).Quotient;

    public long NextDayOn(int shard, long now) => (DayOn(shard, now) + 1) * Constants.SECONDS_IN_DAY - Offset(shard);

    public DayOfWeek WeekdayOn(int shard, long now) => (DayOfWeek)((DayOn(shard, now) + (long)DayOfWeek.Thursday) % 7);

    /// <summary>Since the shard's midnight.</summary>
    public long SecondOn(int shard, long now) => (now + Offset(shard)) % Constants.SECONDS_IN_DAY;

    /// <summary>From 0 to 23, as the shard's clock has it.</summary>
    public int HourOn(int shard, long now) => (int)((now + Offset(shard)) % Constants.SECONDS_IN_DAY / 3600);

    public string? ClusterOf(int shard) => clusters.Value.FirstOrDefault(x => x.Value.ShardList?.Contains(shard) == true).Key;

    private long Offset(int shard) => Shards[shard].DailyActivityTimeOffset * 3600L;

    private void Add(string name, PackagePayout sum, HashSet<string> above)
    {
        var package = Packages.GetValueOrDefault(name) ?? throw new ContentException($"There is no package \"{name}\".");
        if (!above.Add(name))
            throw new ContentException($"The package \"{name}\" includes itself.");
        sum.AddPayout(new PackagePayout(package) { RootPackage = null });
        foreach (var included in package.Include ?? [])
            Add(included, sum, above);
        above.Remove(name);
    }

    private static BadWords[] ReadBadWords(string folder) => Directory.Exists(folder)
        ? [.. Directory.GetFiles(folder, "*.txt").Select(x => new BadWords(Path.GetFileNameWithoutExtension(x), File.ReadAllText(x)))]
        : [];

    private static T Read<T>(string folder, string file) => ContentFile.Read<T>(file, File.ReadAllText(Path.Combine(folder, file)));

    /// <summary>Features keep their records in files of their own, so that nobody edits one file together.</summary>
    private static Dictionary<string, T> ReadAll<T>(string folder, string pattern)
    {
        var all = new Dictionary<string, T>();
        foreach (var file in Directory.GetFiles(Path.Combine(folder, "Server"), pattern).Order(StringComparer.Ordinal))
        {
            foreach (var (name, record) in ContentFile.Read<Dictionary<string, T>>(Path.GetFileName(file), File.ReadAllText(file)))
            {
                if (!all.TryAdd(name, record))
                    throw new ContentException($"{Path.GetFileName(file)}: \"{name}\" is in another file, too.");
            }
        }
        return all;
    }
}
