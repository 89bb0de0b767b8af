using Brindle;
using Duskmere;

namespace Nightlore;

/// <summary>A song that is being played.</summary>
public interface IRhythmStage : IVisualCanvasBase
{
    /// <returns>The best stars of all attempts. None if there was nothing to play.</returns>
    Task<int?> WaitForStarsAsync();
}

/// <summary>Floors of the tower that are won by music.</summary>
public static class RhythmStages
{
    /// <returns>The stars, 0 for a player who gives up; none when the song couldn't be played.</returns>
    public static async Task<int?> PlayAsync(IPopupFactory popups, string level)
    {
        if (await popups.ShowPopupOnTopByAddressAsync("Rhythm", level) is not IRhythmStage stage)
            return null;
        var stars = await stage.WaitForStarsAsync();
        await stage.WaitForExitAsync();
        return stars;
    }

    /// <summary>The player decides how often it is tried. Giving up leads home.</summary>
    public static async Task SubmitAsync(string level, int stars, IPopupFactory popups, INetworkService network, PopupNavigation navigation)
    {
        var result = new ConquestChallengeResult { StageName = level, StageType = ConquestStageType.RhythmFight, Success = true, Score = stars };
        while (await network.Do(new EventsRequest { SubmitConquestChallengeResult = result }).IgnoreCache(true).FetchAsync<EventsResponse>() is { } response)
        {
            if (!response.IsErroredOrMaintenance)
            {
                if (response.Payout is { } payout && await RewardsLootView.ShowAsync(popups, payout) is { } loot)
                    await loot.WaitForExitAsync();
                return;
            }
            if (await popups.ShowConfirmationPopupOnTopForKeyAsync("RhythmSubmissionError", "RhythmSubmissionConfirm", "RhythmSubmissionCancel"))
                continue;
            await navigation.GoHomeAsync();
            return;
        }
    }
}
