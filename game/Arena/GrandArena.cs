using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// The way into the arena between worlds, from any screen. If it is closed, or closed to the player, its list is shown, which contains the time when it opens.
/// </summary>
[GameService]
public sealed class GrandArena(INetworkService network, PlayerProfile player, IPopupFactory popups, ShardService shards, IMessenger messenger)
{
    /// <summary>Whether this game has its screens.</summary>
    public bool Exists => popups.TryGetPopupSettingByRoute("ClusterArena", out _);

    /// <returns>Nothing when the server has no answer.</returns>
    public Task<ClusterArenaResponse?> AskAsync() => network.Do(new ClusterArenaRequest { GetScore = true }).FetchForPageAsync<ClusterArenaResponse>();

    /// <summary>For a screen that is open, when one of its times has come.</summary>
    /// <returns>Nothing when the server has no answer, which isn't shown.</returns>
    public Task<ClusterArenaResponse?> LookAgainAsync() =>
        network.Do(new ClusterArenaRequest { GetScore = true }).AskQuietly().FetchGoodAsync<ClusterArenaResponse>();

    public async Task EnterAsync()
    {
        if (await AskAsync() is not { } state)
            return;
        var times = GrandArenaTimes.Of(state);
        if (shards.ShardIsInClusterArenaHandoutPeriod(player.Shard))
            popups.ShowWarningPopupOnTopAsync("UI/ClusterArenaHandoutInProgressErrorTitle", "UI/ClusterArenaHandoutInProgressError").Forget();
        else if (state.HasAccess && times.NextOpen == 0)
            messenger.Send(new NavigateMessage("ClusterArena", []));
        else
            messenger.Send(new NavigateMessage("ClusterArenaRankings", [times.SeasonEnd, times.NextHandout, times.NextOpen]));
    }
}

/// <summary>The times of the arena between worlds as the server names them, in Unix seconds.</summary>
/// <param name="SeasonEnd">While the arena is closed, the end of the last season.</param>
/// <param name="NextOpen">0 while it is open.</param>
public sealed record GrandArenaTimes(long SeasonEnd, long NextHandout, long NextOpen)
{
    /// <summary>What to count down to. A screen whose question had no answer takes it anew from the same times, and so asks ever more rarely.</summary>
    public GrandArenaTimes StillToCome =>
        new(NextOpen == 0 ? TimeService.StillToCome(SeasonEnd) : SeasonEnd, TimeService.StillToCome(NextHandout), TimeService.StillToCome(NextOpen));

    public static GrandArenaTimes Of(ClusterArenaResponse state) => new(state.TimeForSeasonEnd, state.NextHandout, state.State switch
    {
        ClusterArenaState.Ranking => state.TimeForNewSeasonStart,
        ClusterArenaState.Recess => state.TimeForRecessEnd,
        _ => 0,
    });
}
