using System.Globalization;
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>A guild in a ranking or a war, as its row shows it. A row may also represent a guild that is loading, no guild at all, or a headline.</summary>
public sealed partial class GuildLeaderboardEntryDetails(GuildLeaderboardEntry? entry, ShardService? shardService) : ObservableObject
{
    private GuildLeaderboardEntry? entry = entry;
    private ShardService? shardService = shardService;

    /// <summary>Which war between clusters the row belongs to.</summary>
    [ObservableProperty]
    private string? clusterWarInstance;

    [ObservableProperty]
    private int clusterRank;

    /// <summary>How many places the guild has gone up since they were last looked at.</summary>
    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(DeltaDisplay), nameof(DeltaUp), nameof(DeltaDown), nameof(DeltaChanged))]
    private int delta;

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(IsLoadingOrEmpty))]
    private bool isLoading;

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(IsLoadingOrEmpty))]
    private bool isEmpty;

    [ObservableProperty]
    private bool isHeader;

    public GuildLeaderboardEntryDetails(string gid, ulong score, WarGuildDetails? guildDetails, int shard, ShardService? shardService)
        : this(null, shardService) =>
        UpdateDetails(gid, score, guildDetails, shard, shardService);

    /// <summary>For the cells, which count the time since.</summary>
    public float LoadingCompletedTime { get; set; }

    /// <summary>From 1, on the list that is shown.</summary>
    public int Place { get; private init; }

    public string ClusterLeagueNameKey => string.IsNullOrEmpty(ClusterWarInstance) ? "" : WarConstants.LeagueNameKeyFromInstance(ClusterWarInstance);
    public string ClusterGroupID => string.IsNullOrEmpty(ClusterWarInstance) ? "" : WarConstants.LeagueGroupIDFromInstance(ClusterWarInstance);
    public string ShardName => string.IsNullOrEmpty(Shard) ? "" : shardService?.ShardName(Shard) ?? "";

    public string? Gid => entry?.Gid;
    public string? GuildName => entry?.GuildName;
    public string? Intro => entry?.Intro;
    public string? Shard => entry?.Shard;
    public string? Extra => entry?.Extra;
    public string? LeaderName => entry?.LeaderName;
    public string? LeaderUid => entry?.LeaderUid;
    public ulong Score => entry?.Score ?? 0;
    public ulong Gxp => entry?.Gxp ?? 0;
    public long TotalPower => entry?.TotalPower ?? 0;
    public long MinPower => entry?.MinPower ?? 0;
    public int InternalRankIndex => entry?.InternalRankIndex ?? 0;
    public int InternalRank => InternalRankIndex + 1;
    public byte Members => entry?.Members ?? 0;
    public byte Approval => entry?.Approval ?? 0;
    public string Icon => entry?.Icon ?? Constants.GUILD_DEFAULT_ICON;
    public string IconAddress => ModelIconExtensions.GuildIconAddress(Icon);
    public bool ApprovalNeeded => Approval == 1;
    public string ApprovalKey => Approval != 0 ? "GuildApprovalNeeded" : "GuildApprovalNotNeeded";
    public int GuildMaxMembers => Tables.GuildMemberLimitForXp(Experience);
    public int GuildLevel => Tables.GuildLevel(Experience);

    public int DeltaDisplay => Math.Abs(Delta);
    public bool DeltaUp => Delta > 0;
    public bool DeltaDown => Delta < 0;
    public bool DeltaChanged => Delta != 0;
    public bool IsLoadingOrEmpty => IsLoading || IsEmpty;

    private long Experience => (long)Math.Min(Gxp, long.MaxValue);

    /// <summary>The rows of a ranking. Guilds by level count levels, not experience; so does the player's own row.</summary>
    public static List<GuildLeaderboardEntryDetails> ToList(LeaderboardResponse answer, GuildLeaderboard board)
    {
        var entries = answer.GuildRows ?? [];
        if (board == GuildLeaderboard.GuildLevel)
            entries.Append(answer.MyGuildRow).OfType<GuildLeaderboardEntry>().ToList().ForEach(static x => x.Score = (ulong)Tables.GuildLevel((long)x.Gxp));
        return [.. entries.Select(static (x, i) => new GuildLeaderboardEntryDetails(x, null) { Place = i + 1 })];
    }

    /// <summary>Takes over the guild's state in a war. Announced by <see cref="NotifyDetailsChanged"/>, once all rows are up to date.</summary>
    public void UpdateDetails(string gid, ulong score, WarGuildDetails? guildDetails, int shard, ShardService? shardService)
    {
        this.shardService = shardService;
        entry ??= new();
        (entry.Gid, entry.Score, entry.Shard) = (gid, score, shard.ToString(CultureInfo.InvariantCulture));
        (entry.GuildName, entry.Icon) = (guildDetails?.Name ?? "", guildDetails?.Icon);
        (entry.MinPower, entry.Gxp) = (guildDetails?.MinPower ?? 0, guildDetails?.Gxp ?? 0);
        if (guildDetails is null)
            return;
        (entry.Members, entry.Approval) = (guildDetails.Members, guildDetails.Approval);
        if (!string.IsNullOrEmpty(guildDetails.Intro))
            entry.Intro = guildDetails.Intro;
    }

    public void UpdateData(GuildIncidental guild)
    {
        entry ??= new();
        (entry.GuildName, entry.Icon, entry.Intro) = (guild.Name ?? "", guild.GetIcon(), guild.Intro);
        (entry.MinPower, entry.Gxp) = (guild.TotalPowerMin, (ulong)(guild.Xp ?? 0));
        (entry.Members, entry.Approval) = ((byte)guild.MemberCount, guild.GuildType == GuildType.Closed ? (byte)1 : (byte)0);
    }

    public void NotifyDetailsChanged() => OnPropertyChanged("guild");
}
