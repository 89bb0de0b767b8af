using Autofac;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Characters write only after the player has read episodes with them, so this page marks all of them as read.</summary>
[Gallery("StoryChat", "Screens")]
public sealed class StoryChatPage() : ScreenPage("StoryChat")
{
    protected override async Task<object?[]> HandAsync(IComponentContext services)
    {
        var network = services.Resolve<INetworkService>();
        var list = await network.Do(new EventsRequest { ListEventFamilies = true }).FetchAsync<EventsResponse>();
        foreach (var season in list?.MainStoryEventFamilies ?? [])
        {
            foreach (var episode in season.Events!)
                await network.Do(new EventsRequest { WatchedEventFamily = season.Name, WatchedEvent = episode.Name }).FetchAsync<EventsResponse>();
        }
        return [];
    }
}

[Gallery("StoryChatReplay", "Screens")]
public sealed class StoryChatReplayPage() : ScreenPage("StoryChatReplay", static _ => ["WesKettle", 0]);
