using Autofac;
using Duskmere;
using Nightlore.Tests.Screens;
using Xunit;

namespace Nightlore.Tests;

/// <summary>What happens to a reward when the server's answer is lost.</summary>
public sealed class LateRewardTests
{
    [Fact]
    public void A_reward_whose_answer_was_lost_comes_all_the_same()
    {
        using var played = new PlayedScreen("StoryHub");
        var (stones, lost) = (played.Get<PlayerDataService>().TotalStones, 0);
        played.Game.Trouble = async (http, next) =>
        {
            if (http.Request.Path.Value!.EndsWith(nameof(EventsRequest), StringComparison.Ordinal) && ++lost <= 2)
            {
                http.Response.Body = new MemoryStream();
                await next();
                http.Abort();
                return;
            }
            await next();
        };
        played.Scene.Click("Card/Read");
        Reading.SkipToEnd(played);
        Reading.AnswerQuestionsUntil(played, () => played.Current is StoryRewardsLootView);
        Assert.Equal(stones + 20, played.Get<PlayerDataService>().TotalStones);
    }

    [Fact]
    public void A_reward_that_never_comes_starts_the_game_anew_and_waits_there()
    {
        using var played = new PlayedScreen("StoryHub");
        var first = played.Get<EventsService>();
        var stones = played.Get<PlayerDataService>().TotalStones;
        played.Game.Unanswered = nameof(EventsRequest);
        played.Scene.Click("Card/Read");
        Reading.SkipToEnd(played);
        Reading.AnswerQuestionsUntil(played, () => played.Scene.Has("Warning")
            && played.Scene.Text("Warning/Content/Panel/Message").StartsWith("The academy did not answer", StringComparison.Ordinal));
        played.Game.Unanswered = null;
        played.Scene.Run(0.5);
        Assert.Equal("Restart", played.Scene.Text("Warning/Content/Panel/Confirm"));
        played.Scene.Click("Warning/Content/Panel/Confirm");
        played.Until(() => GameLifetimeScope.FindFast()?.Container?.Resolve<EventsService>() is { } now
            && now != first && now.GetLatestResponse().Seasons is not null);
        Assert.Equal(stones, played.Get<PlayerDataService>().TotalStones);
        Assert.False(played.Get<EventsService>().HasWatchedStory("Pro1"));
    }
}
