using Brindle;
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
