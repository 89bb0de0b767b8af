using Duskmere;
using Xunit;

namespace Nightlore.Tests;

public sealed class StoryTests
{
    [Fact]
    public async Task Each_episode_opens_the_next_and_pays_once()
    {
        await using var world = await TestWorld.StartAsync(x => x with { PlayerStart = "SamplePlayer" });
        var player = await world.CreatePlayerAsync();
        var list = await player.SendAsync<EventsResponse>(new EventsRequest { ListEventFamilies = true });
        var season = Assert.Single(list.MainStoryEventFamilies!);
        Assert.Equal(["LateArrival"], list.StoriesUnlocked!["LowWater"]);

        foreach (var (family, name) in new[] { ("LowWater", "FirstBell"), ("LowWater", "Nothing"), ("Nowhere", "LateArrival") })
            Assert.Equal(APIExceptionConstants.MISSION_NOT_FINISHED, (await WatchAsync(family, name, claims: true)).ExpectedErrorKey);

        var watched = await WatchAsync("LowWater", "LateArrival", claims: false);
        Assert.Null(watched.Payout);
        Assert.Equal(["LateArrival", "FirstBell"], watched.StoriesUnlocked!["LowWater"]);
        Assert.Equal(100, (await WatchAsync("LowWater", "LateArrival", claims: true)).Payout!.Currency!["FStones"]);
        var again = await WatchAsync("LowWater", "LateArrival", claims: true);
        Assert.Equal((null, null), (again.ExpectedErrorKey, again.Payout));

        foreach (var episode in season.Events!.Skip(1))
            Assert.NotNull((await WatchAsync("LowWater", episode.Name, claims: true)).Payout);
        await world.RestartAsync();
        await player.LoginAsync();
        list = await player.SendAsync<EventsResponse>(new EventsRequest { ListEventFamilies = true });
        Assert.Equal(season.Events!.Select(static x => x.Name).Order(), list.StoriesWatched!["LowWater"].Order());

        Task<EventsResponse> WatchAsync(string family, string name, bool claims) =>
            player.SendAsync<EventsResponse>(new EventsRequest { WatchedEventFamily = family, WatchedEvent = name, ClaimWatchedEventRewards = claims });
    }
}
