using Brindle;
using Duskmere;
using Nightlore.Engine;
using Nightlore.Tests.Screens;
using Xunit;

namespace Nightlore.Tests.Stories;

public sealed class SeasonTests
{
    [Fact]
    public void Who_reads_an_episode_is_paid_once_and_finds_the_next_one_open()
    {
        using var played = new PlayedScreen("Home");
        var (scene, player) = (played.Scene, played.Get<PlayerDataService>());
        scene.Run(1.5);
        scene.Click("Items/Story");
        played.Until(() => played.Popups.GetCurrentPopup() is StoryView);
        var menu = played.Top<StoryView>().ViewModel;
        played.Until(() => menu.Episode is not null);
        scene.Run(1);
        played.SavePicture("story-hub");
        Assert.Equal([true, false, false, false], menu.Episodes.Select(static x => x.New));
        var stones = player.TotalStones;

        scene.Click("Card/Read");
        Reading.SkipToEnd(played);
        played.Until(() => played.Popups.GetCurrentPopup() is StoryRewardsLootView);
        scene.Run(1);
        played.SavePicture("story-hub-reward");
        Assert.Equal(stones + 100, player.TotalStones);
        Assert.False(menu.Episodes[0].IsWatched);
        played.Popups.CloseThisPopup(played.Popups.GetCurrentPopup()!);
        Reading.Continue<StoryView>(played);
        Assert.Equal([true, false, false, false], menu.Episodes.Select(static x => x.IsWatched));
        Assert.Equal("FirstBell", menu.Episode!.Name);
        played.SavePicture("story-hub-next");
        foreach (var (place, episode) in new[] { ("Place1", "LateArrival"), ("Place4", "Boiler"), ("Place1", "FirstBell") })
        {
            scene.Click($"Path/{place}");
            Assert.Equal(episode, menu.Episode!.Name);
        }

        scene.Click("All");
        played.Until(() => played.Popups.GetCurrentPopup() is EpisodeSelectionView && scene.Has("0 Episode/Play"));
        scene.Run(1.5);
        played.SavePicture("story-hub-season");
        scene.Click("0 Episode/Play");
        Reading.SkipToEnd(played);
        Reading.Continue<EpisodeSelectionView>(played);
        Assert.Equal(stones + 100, player.TotalStones);
        Assert.Empty(played.Complaints);
    }

    [Fact]
    public void The_last_episode_leads_back_to_the_seasons()
    {
        using var played = new PlayedScreen("StoryHub");
        foreach (var episode in new[] { "LateArrival", "FirstBell", "Boiler" })
        {
            var read = played.Get<INetworkService>().Do(new EventsRequest { WatchedEventFamily = "LowWater", WatchedEvent = episode, ClaimWatchedEventRewards = true }).FetchAsync<EventsResponse>();
            played.Until(() => read.IsCompleted);
        }
        played.Scene.Run(0.5);
        played.Scene.Click("Covers/Seasons");
        played.Until(() => played.Popups.GetCurrentPopup() is SeasonStoryView && played.Scene.Has("0 Family"));
        played.Scene.Run(1);
        played.Scene.Click("0 Family");
        played.Until(() => played.Popups.GetCurrentPopup() is EpisodeSelectionView && played.Scene.Has("3 Episode/Play"));
        played.Scene.Run(2);
        played.Scene.Click("3 Episode/Play");
        Reading.SkipToEnd(played);
        played.Until(() => played.Popups.GetCurrentPopup() is StoryRewardsLootView);
        played.Scene.Run(1);
        played.Popups.CloseThisPopup(played.Popups.GetCurrentPopup()!);
        Reading.Continue<SeasonStoryView>(played);
        Assert.True(Assert.Single(played.Top<SeasonStoryView>().ViewModel.Seasons).AllStoriesWatched());

        // Whoever comes again finds all of it, and may stay.
        played.Scene.Click("0 Family");
        played.Until(() => played.Popups.GetCurrentPopup() is EpisodeSelectionView && played.Scene.Has("0 Episode/Play"));
        played.Scene.Run(1);
        Assert.Equal(4, played.Top<EpisodeSelectionView>().ViewModel.WatchedCount);
        Assert.Empty(played.Complaints);
    }
}

/// <summary>Reads as an impatient player does.</summary>
internal static class Reading
{
    public static void SkipToEnd(PlayedScreen played)
    {
        var scene = played.Scene;
        played.Until(() => scene.Has("Skip") && scene.Has("Lines") && scene.Find<DialogueScriptPlaybackLineView>("Lines").CurrentLine is not null);
        scene.Run(1);
        scene.Click("Skip");
        played.Until(() => scene.Has("Confirm"));
        scene.Run(1);
        scene.Click("Confirm");
        played.Until(() => scene.Has("ToBeContinued"));
    }

    /// <summary>Back to where the episode was chosen.</summary>
    public static void Continue<T>(PlayedScreen played)
        where T : class
    {
        played.Until(() => played.Popups.GetCurrentPopup() is ToBeContinuedView { ViewModel.CanContinue: true });
        played.Scene.Run(1);
        played.Scene.Click("Content/Continue");
        played.Until(() => played.Popups.GetCurrentPopup() is T);
        played.Scene.Run(1);
    }
}
