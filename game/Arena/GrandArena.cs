using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The way into the arena between worlds, from any screen. If it is closed, or closed to the player, its list is shown, which contains the time when it opens.</summary>
[GameService]
public sealed class GrandArena(INetworkService network, PlayerProfile player, IPopupFactory popups, ShardService shards, IMessenger messenger)
{
    /// <summary>Whether this game has its screens.</summary>
    public bool Exists => popups.TryGetPopupSettingByRoute("ClusterArena", out _);

    /// <returns>Nothing when the server has no answer.</returns>
    public Task<ClusterArenaResponse?> AskAsync() => network.Do(new ClusterArenaRequest { GetScore = true }).FetchForPageAsync<ClusterArenaResponse>();

    /// <summary>For a screen that is open, when one of its times has come.</summary>
    /// <returns>Nothing when the server has no answer, which isn't shown.</returns>
    public Task<ClusterArenaResponse?> LookAgainAsync() => network.Do(new ClusterArenaRequest { GetScore = true }).AskQuietly().FetchGoodAsync<ClusterArenaResponse>();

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

/// <summary>What the arena between worlds counts down to, in Unix seconds. A time that has passed is 0.</summary>
/// <param name="SeasonEnd">While the arena is closed, the end of the last season.</param>
/// <param name="NextOpen">0 while it is open.</param>
public sealed record GrandArenaTimes(long SeasonEnd, long NextHandout, long NextOpen)
{
    public static GrandArenaTimes Of(ClusterArenaResponse state)
    {
        var opening = state.State switch
        {
            ClusterArenaState.Ranking => TimeService.StillToCome(state.TimeForNewSeasonStart),
            ClusterArenaState.Recess => TimeService.StillToCome(state.TimeForRecessEnd),
            _ => 0,
        };
        return new(opening == 0 ? TimeService.StillToCome(state.TimeForSeasonEnd) : state.TimeForSeasonEnd, TimeService.StillToCome(state.NextHandout), opening);
    }
}
