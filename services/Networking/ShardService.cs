using System.Globalization;
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// The clock of each shard. A shard has its own day: resets, weekdays and the arena's evening are in its local time, not the device's.
/// </summary>
[GameEntryPointInitializeAfter(typeof(JsonInvalidationService))]
[GameService]
public sealed class ShardService(NetworkService networkService, JsonInvalidationService jsonInvalidationService, TimeService timeService)
    : IGameEntryPointInitializerAsync
{
    private const string File = "Shards.json";
    private const int HandoutStart = 21 * 3600;
    private const int HandoutEnd = HandoutStart + 300;
    private const int DeclareLead = 8 * 3600;

    private Dictionary<string, ShardConfig>? shardConfigs;

    private Dictionary<string, ShardConfig> Configs => shardConfigs ?? throw new InvalidOperationException("The table of shards is not loaded yet.");

    public async Task InitializeOnEntryAsync(CancellationToken cancel) =>
        shardConfigs = await jsonInvalidationService.ReadValidatedAsync(File, CommonUtils.Deserialize<Dictionary<string, ShardConfig>>,
            networkService.DoRootContentJsonFetchAsync)
            ?? throw new IOException($"Failed to fetch {File}");

    public ShardConfig GetShardConfig(int shard) => GetShardConfig(Key(shard));

    public ShardConfig GetShardConfig(string shard) =>
        Configs.TryGetValue(shard, out var config) ? config : throw new KeyNotFoundException($"There is no shard '{shard}' in {File}.");

    /// <summary>Where players may live.</summary>
    public IReadOnlyList<int> OpenShards => [.. Configs.Where(static x => x.Value is { Dev: false, State: not ShardState.Closed })
        .Select(static x => int.Parse(x.Key, CultureInfo.InvariantCulture)).Order()];

    public int TimeOffsetForShard(int shard) => GetShardConfig(shard).DailyActivityTimeOffset;

    public DateTime TimeOnShard(int shard) => timeService.Now.AddHours(TimeOffsetForShard(shard));

    /// <summary>The same on every shard.</summary>
    public long UtxTimeOnShard(int shard) => timeService.NowUTX;

    public long SecondsUntilShardReset(int shard) => SecondsUntilShardReset(shard, 0);

    /// <param name="days">Resets to pass over.</param>
    public long SecondsUntilShardReset(int shard, int days) => SecondsUntilMidnight(TimeOnShard(shard), days);

    public long SecondsUntilShardResetSecondsAgo(int shard, long secondsAgo) => SecondsUntilMidnight(TimeOnShard(shard).AddSeconds(-secondsAgo), 0);

    public long UtxOfNextShardReset(int shard)
    {
        var now = timeService.NowUTX;
        return now + SecondsUntilMidnight(CommonUtils.DateTimeFromUTX(now).AddHours(TimeOffsetForShard(shard)), 0);
    }

    public DayOfWeek DayOnShard(int shard) => TimeOnShard(shard).DayOfWeek;

    public DayOfWeek DayOnShardSecondsAgo(int shard, long secondsAgo) => TimeOnShard(shard).AddSeconds(-secondsAgo).DayOfWeek;

    public DayOfWeek DayOfWeekForTimestamp(long utx, int shard) => CommonUtils.DateTimeFromUTX(utx).AddHours(TimeOffsetForShard(shard)).DayOfWeek;

    public DateTime DeclareTimeOnShard(int shard, DateTime nextStart) => nextStart.AddSeconds(-DeclareLead);

    public bool ShardIsInClusterArenaHandoutPeriod(int shard) => TimeOnShard(shard).TimeOfDay.TotalSeconds is >= HandoutStart and <= HandoutEnd;

    public string ShardName(int shard) => ShardName(Key(shard));

    /// <summary>In the player's language, where the table "Servers" has a name for it.</summary>
    public string ShardName(string shard) =>
        Configs.GetValueOrDefault(shard) is { } config ? Host.Current.Part<StringTables>().Find("Servers", shard) ?? config.Name ?? "" : "";

    public string ShardLanguage(int shard) => Configs.GetValueOrDefault(Key(shard))?.Lang ?? "";

    private static string Key(int shard) => shard.ToString(CultureInfo.InvariantCulture);

    private static long SecondsUntilMidnight(DateTime time, int days) => (long)(time.Date.AddDays(days + 1) - time).TotalSeconds;
}
