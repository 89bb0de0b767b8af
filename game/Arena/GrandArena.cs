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

    public async Task EnterAsync()
    {
        if (await AskAsync() is not { } state)
            return;
        if (shards.ShardIsInClusterArenaHandoutPeriod(player.Shard))
            popups.ShowWarningPopupOnTopAsync("UI/ClusterArenaHandoutInProgressErrorTitle", "UI/ClusterArenaHandoutInProgressError").Forget();
        else if (state.HasAccess && NextOpeningOf(state) == 0)
            messenger.Send(new NavigateMessage("ClusterArena", []));
        else
            messenger.Send(new NavigateMessage("ClusterArenaRankings", [EndOf(state), TimeService.StillToCome(state.NextHandout), NextOpeningOf(state)]));
    }

    /// <summary>0 while it is open.</summary>
    public static long NextOpeningOf(ClusterArenaResponse state) => state.State switch
    {
        ClusterArenaState.Ranking => TimeService.StillToCome(state.TimeForNewSeasonStart),
        ClusterArenaState.Recess => TimeService.StillToCome(state.TimeForRecessEnd),
        _ => 0,
    };

    /// <summary>The end of the present season, or of the last one while it is closed.</summary>
    public static long EndOf(ClusterArenaResponse state) => NextOpeningOf(state) == 0 ? TimeService.StillToCome(state.TimeForSeasonEnd) : state.TimeForSeasonEnd;
}
