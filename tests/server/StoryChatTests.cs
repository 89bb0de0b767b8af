using Duskmere;
using Xunit;

namespace Nightlore.Tests;

public sealed class StoryChatTests
{
    [Fact]
    public async Task A_chat_is_kept_where_it_stands_and_only_as_far_as_it_is_open()
    {
        await using var world = await TestWorld.StartAsync(static x => x with { PlayerStart = "SamplePlayer" });
        var player = await world.CreatePlayerAsync();
        var answered = new StoryChatProgress { ChapterProgress = 7, ChoicesMade = new() { [0] = new() { [6] = 1 } } };
        Assert.Equal(APIExceptionConstants.MISSION_NOT_FINISHED, await KeepAsync("WesKettle", answered));
        for (var i = 1; i <= 5; i++)
            await player.SendAsync<EventsResponse>(new EventsRequest { WatchedEventFamily = "Pro", WatchedEvent = $"Pro{i}" });
        Assert.Null(await KeepAsync("WesKettle", answered));

        foreach (var (chat, wrong) in new (string, StoryChatProgress)[]
        {
            ("Nobody", new()), ("WesKettle", new() { Chapter = 9 }), ("WesKettle", new() { ChapterProgress = 900 }),
            ("WesKettle", new() { ChapterProgress = -1 }),
            ("WesKettle", new() { ChoicesMade = new() { [0] = new() { [6] = 7 } } }), ("WesKettle", new() { ChoicesMade = new() { [0] = new() { [1] = 0 } } }),
            ("WesKettle", new() { ChoicesMade = new() { [0] = null! } }),
        })
        {
            Assert.Equal(APIExceptionConstants.NOT_FOUND, await KeepAsync(chat, wrong));
        }
        Assert.Equal(APIExceptionConstants.MISSION_NOT_FINISHED, await KeepAsync("PerRules", new() { ChapterProgress = 2 }));

        await world.RestartAsync();
        await player.LoginAsync();
        var kept = (await player.SendAsync<SyncResponse>(new SyncRequest())).Incidentals.CharacterStory!.StoryProgress!;
        Assert.Equal((7, 1), (kept["WesKettle"].ChapterProgress, kept["WesKettle"].ChoicesMade![0][6]));

        async Task<string?> KeepAsync(string chat, StoryChatProgress progress) =>
            (await player.SendAsync<StoryChatResponse>(new StoryChatRequest { Character = chat, Progress = progress })).ExpectedErrorKey;
    }
}
