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
        played.SavePicture("story-home");
        scene.Click("Items/Story");
        played.Until(() => played.Popups.GetCurrentPopup() is EpisodeSelectionView);
        var season = played.Top<EpisodeSelectionView>().ViewModel;
        played.Until(() => scene.Has("0 ChapterHarbour") && season.EpisodesDetails[0].Reward is not null);
        scene.Run(1);
        played.SavePicture("story-hub");
        Assert.Equal([true, false, false, false], season.EpisodesDetails.Select(static x => x.New));
        var stones = player.TotalStones;

        Read();
        played.Until(() => played.Popups.GetCurrentPopup() is StoryRewardsLootView);
        scene.Run(1);
        played.SavePicture("story-hub-reward");
        Assert.Equal(stones + 100, player.TotalStones);
        Assert.False(season.EpisodesDetails[0].IsWatched);
        played.Popups.CloseThisPopup(played.Popups.GetCurrentPopup()!);
        Continue();
        Assert.Equal([true, false, false, false], season.EpisodesDetails.Select(static x => x.IsWatched));
        Assert.Equal([false, true, false, false], season.EpisodesDetails.Select(static x => x.New));
        played.SavePicture("story-hub-next");

        Read();
        Continue();
        Assert.Equal(stones + 100, player.TotalStones);
        Assert.Empty(played.Complaints);
        scene.Click("Items/Home");
        played.Until(() => played.Popups.GetCurrentPopup() is HomeCanvasView);

        void Read()
        {
            scene.Click("0 ChapterHarbour/Play");
            played.Until(() => scene.Has("Skip") && scene.Has("Lines") && scene.Find<DialogueScriptPlaybackLineView>("Lines").CurrentLine is not null);
            scene.Run(1);
            scene.Click("Skip");
            played.Until(() => scene.Has("Confirm"));
            scene.Run(1);
            scene.Click("Confirm");
            played.Until(() => scene.Has("ToBeContinued"));
        }

        void Continue()
        {
            played.Until(() => played.Popups.GetCurrentPopup() is ToBeContinuedView { ViewModel.CanContinue: true });
            scene.Run(1);
            scene.Click("Content/Continue");
            played.Until(() => played.Popups.GetCurrentPopup() is EpisodeSelectionView);
            scene.Run(1);
        }

    }
}
