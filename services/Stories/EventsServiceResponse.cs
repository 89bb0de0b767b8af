using Brindle.Battle;

namespace Nightlore;

/// <summary>What listeners of the <see cref="EventsService"/> receive.</summary>
public sealed class EventsServiceResponse
{
    /// <summary>The running event.</summary>
    public ActiveEventFamilyDetails? ActiveEventFamilyDetails { get; init; }

    /// <summary>Past events; null until the server has sent them, like the seasons.</summary>
    public List<EventFamilyDetails>? Archive { get; init; }

    /// <summary>In the order in which they are read.</summary>
    public List<MainStoryEventFamilyDetails>? Seasons { get; init; }

    /// <summary>Names of episodes, by family.</summary>
    public required Dictionary<string, HashSet<string>> StoriesUnlocked { get; init; }

    /// <summary>The same. An episode belongs to them once its reward is paid.</summary>
    public required Dictionary<string, HashSet<string>> StoriesWatched { get; init; }
    public required ConquestCache ConquestCache { get; init; }
    public long ConquestFloor => ConquestCache.Floor;
    public MonsterInstance? NextStoryEnemy { get; init; }
    public MonsterInstance? SeveralStoryEnemy { get; init; }

    /// <summary>The running event has begun anew, or has an episode to read or a reward to take.</summary>
    public bool HasEventNews => ActiveEventFamilyDetails is { HasReadyRewards: true } or { IsPlayable: true, CurrentPoints: 0 }
        || EventDetails.ToList(ActiveEventFamilyDetails, StoriesWatched).Exists(static x => x.New);
}
