using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A song that is being played.</summary>
public interface IRhythmStage : IVisualCanvasBase
{
    /// <summary>Raised with the stars of each attempt that has come to its end.</summary>
    event Action<int>? AttemptEnded;

    /// <returns>The best stars of all attempts. None if there was nothing to play.</returns>
    Task<int?> WaitForStarsAsync();
}

/// <summary>Floors of the tower that are won by music.</summary>
[GameService]
public sealed class RhythmStages(IPopupFactory popups, INetworkService network, PopupNavigation navigation, IInputService input)
{
    /// <returns>The stars, 0 for a player who gives up; none when the song couldn't be played.</returns>
    public static async Task<int?> PlayAsync(IPopupFactory popups, string level, Action<int>? onAttempt = null)
    {
        if (await popups.ShowPopupOnTopByAddressAsync("Rhythm", level) is not IRhythmStage stage)
            return null;
        stage.AttemptEnded += onAttempt;
        var stars = await stage.WaitForStarsAsync();
        await stage.WaitForExitAsync();
        return stars;
    }

    /// <summary>Players may close the game on the results, so the server hears of each attempt at once. Its reward is shown when they leave the song.</summary>
    public async Task PlayAndSubmitAsync(string level)
    {
        var report = new SongReport(level, network);
        if (await PlayAsync(popups, level, report.Tell) is not { } stars)
            return;
        using (input.Block(nameof(RhythmStages), network: true))
            await report.Sending;
        if (report.Payout is { } payout)
            await ShowAsync(payout, popups);
        if (report.Stars is null || report.Stars < stars)
            await SubmitAsync(level, stars, popups, network, navigation, report.CallOf(stars));
    }

    /// <summary>The player decides how often it is tried. Giving up leads home.</summary>
    /// <param name="call">Under which these stars may have been sent before.</param>
    public static async Task SubmitAsync(
        string level, int stars, IPopupFactory popups, INetworkService network, PopupNavigation navigation, string? call = null)
    {
        call ??= CallHeader.CreateId();
        while (await RequestOf(level, stars, network).WithCallId(call).FetchAsync<EventsResponse>() is { } response)
        {
            if (!response.IsErroredOrMaintenance)
            {
                if (response.Payout is { } payout)
                    await ShowAsync(payout, popups);
                return;
            }
            if (await popups.ShowConfirmationPopupOnTopForKeyAsync("RhythmSubmissionError", "RhythmSubmissionConfirm", "RhythmSubmissionCancel"))
                continue;
            await navigation.GoHomeAsync();
            return;
        }
    }

    internal static IRequestBuilder RequestOf(string level, int stars, INetworkService network) => network.Do(new EventsRequest
    {
        SubmitConquestChallengeResult = new() { StageName = level, StageType = ConquestStageType.RhythmFight, Success = true, Score = stars },
    }).IgnoreCache(true);

    private static async Task ShowAsync(PackagePayout payout, IPopupFactory popups)
    {
        if (await RewardsLootView.ShowAsync(popups, payout) is { } loot)
            await loot.WaitForExitAsync();
    }
}

/// <summary>Silently tells the server of one attempt after another.</summary>
internal sealed class SongReport(string level, INetworkService network)
{
    private readonly Dictionary<int, string> calls = [];

    /// <summary>The most that the server knows of.</summary>
    public int? Stars { get; private set; }

    /// <summary>Only the first attempt that arrives has one.</summary>
    public PackagePayout? Payout { get; private set; }
    public Task Sending { get; private set; } = Task.CompletedTask;

    /// <summary>The same for the same stars: if only the answer was lost, it comes again, with the reward.</summary>
    public string CallOf(int stars) => calls.TryGetValue(stars, out var call) ? call : calls[stars] = CallHeader.CreateId();

    public void Tell(int stars)
    {
        Sending = SendAsync(stars, Sending);
        Host.Current.Part<UnsentWork>().Watch(Sending);
    }

    private async Task SendAsync(int stars, Task former)
    {
        await former;
        if (stars <= Stars || await RhythmStages.RequestOf(level, stars, network).WithCallId(CallOf(stars)).ResponseHandling(ResponseHandling.None)
            .FetchGoodAsync<EventsResponse>() is not { } response)
        {
            return;
        }
        (Stars, Payout) = (stars, response.Payout ?? Payout);
    }
}
