using System.Globalization;
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;

namespace Nightlore;

/// <summary>The ranking of the shard's houses: the running war, and the results on earlier maps.</summary>
public sealed partial class WarRankingsViewModel(
    WarService wars, PlayerProfile player, HouseMembership membership, INetworkService network) : VisualViewModelBase
{
    private readonly Dictionary<int, List<GuildLeaderboardEntryDetails>> leaderboards = [];

    [ObservableProperty, NotifyPropertyChangedFor(nameof(IsCurrent), nameof(StartUTX), nameof(BeginsLater))] private int displayMapIndex = -1;

    /// <summary>Loads the ranking of the running war.</summary>
    [ObservableProperty] private Task<List<GuildLeaderboardEntryDetails>?>? leaderboardAsync;

    [ObservableProperty, NotifyPropertyChangedFor(nameof(CurrentRank), nameof(CurrentPoints), nameof(IsUpcoming), nameof(IsPast))]
    private List<GuildLeaderboardEntryDetails>? displayLeaderboard;

    /// <summary>The ranking didn't come.</summary>
    [ObservableProperty] private bool isEmpty;

    /// <summary>Raised when there is a ranking to load: that of the next war, or one that the server couldn't tell before.</summary>
    public event Action? NewRankingCame;

    public int CurrentMapIndex { get; private set; }

    /// <summary>Start of the war on each map.</summary>
    public List<long> Starts => [.. Enumerable.Range(0, 4).Select(wars.StartOfWar)];
    public string GuildName => membership.Guild?.Name ?? "";
    public string GuildIcon => ModelIconExtensions.GuildIconAddress(membership.Guild?.GetIcon() ?? Constants.GUILD_DEFAULT_ICON);
    public int GuildLevel => membership.Level;
    public int MemberCount => membership.Guild?.Members?.Count ?? 0;
    public int GuildMaxMembers => membership.MostMembers;

    /// <summary>Start of the war that is shown.</summary>
    public long StartUTX => wars.StartOfWar(DisplayMapIndex);
    public bool BeginsLater => wars.Now < StartUTX;
    public string CurrentRank => Own is { } own ? own.InternalRank.ToString(CultureInfo.InvariantCulture) : "-";
    public string CurrentPoints => Own is { } own ? own.Score.ToString("N0", CultureInfo.InvariantCulture) : "-";
    public bool IsCurrent => DisplayMapIndex == CurrentMapIndex;

    /// <summary>The war on this map hasn't begun.</summary>
    public bool IsUpcoming => DisplayLeaderboard is { Count: 0 };
    public bool IsPast => DisplayLeaderboard is { Count: > 0 } && !IsCurrent;

    private GuildLeaderboardEntryDetails? Own => membership.Gid is { } gid ? DisplayLeaderboard?.Find(x => x.Gid == gid) : null;

    public override void OnEntered()
    {
        base.OnEntered();
        wars.CacheCame += Follow;
        viewMessenger.Register<WarRankingsViewModel, HouseChangedMessage>(this, static (x, _) => x.OnPropertyChanged(string.Empty));
    }

    public override void OnExited()
    {
        wars.CacheCame -= Follow;
        base.OnExited();
    }

    public void Initialize() => LeaderboardAsync = FetchAsync();

    public void Show(int map)
    {
        DisplayMapIndex = map;
        DisplayLeaderboard = leaderboards.GetValueOrDefault(map) ?? [];
    }

    /// <summary>The points stay those of the moment at which the ranking was opened, but only until the next war.</summary>
    private void Follow(string instance, WarCachedDataClient cached)
    {
        if (instance == wars.CreateWarArgs().Instance && LeaderboardAsync is { IsCompleted: true } && (IsEmpty || cached.WarMapIndex != CurrentMapIndex))
            NewRankingCame?.Invoke();
    }

    /// <returns>Nothing when the server had no answer.</returns>
    private async Task<List<GuildLeaderboardEntryDetails>?> FetchAsync()
    {
        var answer = await wars.GetWarCacheAsync(wars.CreateWarArgs().Instance!);
        IsEmpty = answer is null && leaderboards.Count == 0;
        if (answer is not var (cached, people))
            return null;
        CurrentMapIndex = cached.WarMapIndex;
        // After the last map, the first begins a new round.
        leaderboards.Clear();
        foreach (var (map, scores) in (cached.PreviousScores ?? []).Append(new(cached.WarMapIndex, cached.Scores ?? [])))
            leaderboards[map] = [.. scores.Select(
                (x, place) => new GuildLeaderboardEntryDetails(new GuildLeaderboardEntry { Gid = x.Gid, Score = x.Score, InternalRankIndex = place }, null))];

        var unknown = new List<GuildLeaderboardEntryDetails>();
        foreach (var row in leaderboards.Values.SelectMany(static x => x))
        {
            if (people.Guilds?.GetValueOrDefault(row.Gid!) is { } house)
                row.UpdateDetails(row.Gid!, row.Score, house, player.Shard, null);
            else
                unknown.Add(row);
        }
        await DescribeAsync(unknown);
        return leaderboards[CurrentMapIndex];
    }

    /// <summary>Fetches names and icons of houses that fought in an earlier war but not in this one.</summary>
    private async Task DescribeAsync(List<GuildLeaderboardEntryDetails> rows)
    {
        if (rows.Count == 0)
            return;
        var response = await network.Do(new GuildDataRequest { IDs = [.. rows.Select(static x => x.Gid!).Distinct()] })
            .ResponseHandling(ResponseHandling.ShowError).FetchAsync<GuildDataResponse>();
        foreach (var row in rows)
        {
            if (response?.Incidentals?.Guilds?.Find(x => x.Gid == row.Gid) is { } house)
                row.UpdateData(house);
        }
    }
}
