/*
 * Sends a level's stars as a conquest result and repeats the request until the server accepts it
 * or the player declines another try.
 */
using Brindle;
using Duskmere;

namespace Nightlore;

/// <summary>Tells the server how a stage by hand went.</summary>
public static class RhythmScore
{
    /// <summary>The player decides how often it is tried; whoever gives up goes home.</summary>
    public static async Task SubmitAsync(string level, int stars, IPopupFactory popups, INetworkService network, PopupNavigation navigation)
    {
        var result = new ConquestChallengeResult { StageName = level, StageType = ConquestStageType.RhythmFight, Success = true, Score = stars };
        // A null response ends the loop at once, without a question or a way home.
        while (await network.Do(new EventsRequest { SubmitConquestChallengeResult = result }).IgnoreCache(true).FetchAsync<EventsResponse>() is { } response)
        {
            if (!response.IsErroredOrMaintenance)
            {
                // Waits until the player has closed the rewards, so the caller goes on only after
                // that.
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
