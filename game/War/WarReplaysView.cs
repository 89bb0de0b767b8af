using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The last recorded fights over one castle.</summary>
public sealed class WarReplaysViewModel(IPopupFactory popups, INetworkService network, TopicCacheService topics, WarService wars)
    : ArenaReplaysViewModel(popups, network)
{
    private const double SecondsBeforeNextTry = 1;

    public void Initialize(string instance, string castle) => ReplaysRequestAsync = FetchAsync(instance, castle);

    private async Task<List<ArenaReplayModel>?> FetchAsync(string instance, string castle)
    {
        var teams = (await wars.GetWarCacheAsync(instance))?.Cached.Platoons;
        var found = await ReadAsync();
        if (found is null)
        {
            await Wait.Seconds(SecondsBeforeNextTry);
            found = await ReadAsync();
        }
        if (found is null)
            return null;
        foreach (var fight in found.Select(static x => x.Config).OfType<ServerBattleConfig>())
        {
            if (fight.P1TPower == 0 && teams?.GetValueOrDefault(fight.P1Extra ?? "") is { } one)
                fight.P1TPower = one.TotalPower;
            if (fight.P2TPower == 0 && teams?.GetValueOrDefault(fight.P2Extra ?? "") is { } two)
                fight.P2TPower = two.TotalPower;
        }
        return Replays = NewestFirst(found);

        Task<List<ReplayDesc>?> ReadAsync() =>
            topics.FetchList<ReplayDesc>(CacheAndStreamConstants.GuildWarReplayStreamKey(instance, castle), chat: false, compressed: true);
    }
}

/// <remarks>User objects: the war's instance, and the castle's name.</remarks>
public sealed class WarReplaysView : UICanvasComponentView<WarReplaysViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) =>
        ViewModel.Initialize(GetUserStringOrDefault(userObjects, 0)!, GetUserStringOrDefault(userObjects, 1)!);
}

[DefaultListElement(typeof(ReplayListElement))]
public sealed class WarReplayContentProvider : ListContentProviderAsync<ArenaReplayModel>;
