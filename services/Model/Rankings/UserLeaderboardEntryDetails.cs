/*
 * Presents one player's ranking entry, reading through to the wrapped entry and turning experience
 * and score into levels and badge addresses. The static ToList methods build whole lists: those
 * that take a response turn a failed one into an empty list, and the one that takes rows matches
 * guild names by guild id and injects each row. Injection supplies the catalogues and the shard
 * service; until then the shard name is empty and the favorite mob null.
 */
using System.Globalization;
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A player in a ranking, as its row shows them. What comes from catalogues is there once the row is injected.</summary>
public sealed partial class UserLeaderboardEntryDetails(UserLeaderboardEntry entry) : ObservableObject
{
    private IModelMultiContainerProvider? catalogues;
    private ShardService? shards;
    private Monster? favoriteMob;

    /// <summary>How many places the player has gone up since they were last looked at.</summary>
    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(DeltaDisplay), nameof(DeltaUp), nameof(DeltaDown), nameof(DeltaChanged))]
    private int delta;

    [ObservableProperty]
    private string guildName = "";

    public UserLeaderboardEntryDetails(UserLeaderboardEntry entry, string guildName)
        : this(entry) =>
        GuildName = guildName;

    [Inject]
    public void Constructor(IModelMultiContainerProvider modelProvider, ShardService shardService) => (catalogues, shards) = (modelProvider, shardService);

    public string Uid => entry.Uid;
    public string UserName => entry.UserName;
    public string? Gid => entry.Gid;
    public ulong Exp => entry.Exp;
    public LeaderboardDisplay? Display => entry.Display;
    public string? Message => entry.Message;
    public ulong Score => entry.Score;
    public ulong TotalPower => entry.TotalPower;
    public int Shard => entry.Shard;
    public string ShardName => shards?.ShardName(Shard) ?? "";
    public string? Extra => entry.Extra;
    public int InternalRankIndex => entry.InternalRankIndex;

    /// <summary>
    /// Exp is capped before the cast because larger values would turn negative as a long:
    /// ulong.MaxValue would become -1.
    /// </summary>
    public int Rank => Tables.HeroLevel((long)Math.Min(Exp, long.MaxValue));

    /// <summary>The server counts teams from 0.</summary>
    public string PlatoonNumber => string.IsNullOrEmpty(Extra)
        ? ""
        : ((int.TryParse(Extra, CultureInfo.InvariantCulture, out var index) ? index : 0) + 1).ToString(CultureInfo.InvariantCulture);

    /// <summary>From 1, on the list that is shown; set by who shows it.</summary>
    public int Place { get; set; }

    public int DeltaDisplay => Math.Abs(Delta);
    public bool DeltaUp => Delta > 0;
    public bool DeltaDown => Delta < 0;
    public bool DeltaChanged => Delta != 0;

    /// <summary>
    /// Capped for the same reason as Exp: a score of 3,000,000,000 is looked up as 2,147,483,647.
    /// </summary>
    public string ClusterArenaTierBadgeAddress => $"ArenaBadge{Tables.ClusterArenaTier((int)Math.Min(Score, int.MaxValue))}";
    public string Icon => Display is null ? "" : $"Thumbnails/{Display.Mob}.png[Square]";
    /// <summary>
    /// Falls back to the enum's zero value when no mob is found, so that value alone does not prove
    /// a mob exists.
    /// </summary>
    public MonsterRarity IconRarity => FavoriteMob?.Rarity ?? 0;

    /// <summary>
    /// Only a found mob is kept. A null is looked up again at the next read, so reading this before
    /// injection does no lasting harm.
    /// </summary>
    public Monster? FavoriteMob => favoriteMob ??= Display?.Mob is { Length: > 0 } name ? catalogues?.GetProvider<Monster>().Get(name) : null;

    /// <summary>
    /// The rows are read null-safely because they are evaluated before the private overload checks
    /// the response.
    /// </summary>
    public static List<UserLeaderboardEntryDetails> ToList(LeaderboardResponse? response, InjectableInstantiator resolver) =>
        ToList(response, response?.UserRows, response?.GuildRows, resolver);

    public static List<UserLeaderboardEntryDetails> ToList(ArenaResponse? response, InjectableInstantiator resolver) =>
        ToList(response, response?.UserRows, response?.GuildRows, resolver);

    public static List<UserLeaderboardEntryDetails> ToList(ClusterArenaResponse? response, InjectableInstantiator resolver) =>
        ToList(response, response?.UserRows, response?.GuildRows, resolver);

    public static List<UserLeaderboardEntryDetails> ToList(
        List<UserLeaderboardEntry>? userRows, List<GuildLeaderboardEntry>? guildRows, InjectableInstantiator resolver)
    {
        // Guild ids must be present and distinct, since ToDictionary throws on a null or repeated
        // key.
        var guildNames = (guildRows ?? []).ToDictionary(x => x.Gid, x => x.GuildName);
        return (userRows ?? []).ConvertAll(x =>
        {
            // Players without a guild skip the lookup, which would throw on a null key. An
            // unlisted guild or a null name also ends as an empty string.
            var row = new UserLeaderboardEntryDetails(x, string.IsNullOrEmpty(x.Gid) ? "" : guildNames.GetValueOrDefault(x.Gid) ?? "");
            resolver.Inject(row);
            return row;
        });
    }

    /// <summary>Returns an empty list after a failure, which the network service has already shown.</summary>
    private static List<UserLeaderboardEntryDetails> ToList(
        GameResponse? response, List<UserLeaderboardEntry>? userRows, List<GuildLeaderboardEntry>? guildRows, InjectableInstantiator resolver) =>
        response is null or { IsErroredOrMaintenance: true } ? [] : ToList(userRows, guildRows, resolver);
}
