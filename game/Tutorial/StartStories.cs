using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Leads a new player round, chapter by chapter. Each chapter writes down how far it got, so whoever leaves in the middle begins
/// with that chapter the next time. A chapter that nobody has written yet is passed over.
/// </summary>
[GameService]
public sealed class StartStories(
    StoryEventService stories, PlayerProfile player, PlayerSave save, AccountVariables variables,
    HomeChoice homeChoice, LoginNews loginNews, IHomeNavigation navigation, PopupFactory popups, ILogger logger,
    SDKService device, IInputService input) : IStartStories
{
    private const string OpeningComicSeenKey = "OpeningComicSeen";
    private const double MostSecondsForPresents = 5;

    private readonly Host host = Host.Current;

    /// <summary>The first night, from wherever the player has got to. Whoever came when there was only a comic knows the school already.</summary>
    public bool ShowPrologue(Action whenReady)
    {
        if (host.Part<StartDetour>().WithoutTutorial || save.Data?.GetCustomBool(OpeningComicSeenKey, false) != false)
            return false;
        ShowFirstNightAsync(whenReady).Forget();
        return true;
    }

    public async Task<bool> PlayTutorialAsync(string chapter)
    {
        if (host.Part<StartDetour>().WithoutTutorial)
            return false;
        await navigation.GoHomeAsync(waitInit: true);
        await WaitForQuietAsync();
        PlayAllAsync().Forget();
        return true;
    }

    private async Task ShowFirstNightAsync(Action whenReady)
    {
        try
        {
            if (await popups.ShowPopupOnTopAsync<ProloguePopupsView>(whenReady) is { } view)
                await view.Night;
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            // Nobody is kept out of the school by the way there.
            logger.LogException(e);
        }
        if (stories.IsOver)
            return;
        whenReady();
        await PlayTutorialAsync("");
    }

    private async Task PlayAllAsync()
    {
        var played = new HashSet<string>();
        while (await FindNextAsync(played) is { } next)
        {
            played.Add(next);
            if (await StartAsync(next) is not { } presenter)
                return;
            (popups.GetCurrentPopup() as HomeCanvasView)?.FallSilent();
            await presenter.WaitForExitAsync();
            if (stories.IsOver)
                return;
            if (presenter.IsDeclined)
            {
                await AskNamesAsync();
                await SendFirstLetterAsync();
                await EndTutorialAsync();
                (popups.GetCurrentPopup() as HomeCanvasView)?.ViewModel.OpenNewsLogin();
                return;
            }
        }
    }

    /// <summary>Stories call the player by name, also those who know the way.</summary>
    private async Task AskNamesAsync()
    {
        if (player.PrivateName.Length == 0)
            await TutorialNamesTextInputView.AskAsync(popups);
    }

    /// <summary>Its ten guests come to those who know the way, too.</summary>
    private async Task SendFirstLetterAsync()
    {
        if (variables.TutorialStatus < TutorialStatus.SummonTutorialDone && await SummonTutorialView.ShowAsync(popups, homeChoice.FavoriteMobNameShort ?? "") is { } letter)
            await letter.WaitForExitAsync();
    }

    /// <summary>Between two chapters there is no guide for a moment. A press then would land on a screen that is about to go.</summary>
    private async Task<NLTutorialPresenter?> StartAsync(string chapter)
    {
        using var pause = input.Block(nameof(StartStories));
        return await stories.StartStoryAsync(chapter) as NLTutorialPresenter;
    }

    private async Task<string?> FindNextAsync(HashSet<string> played)
    {
        foreach (var chapter in TutorialChapters.From(variables.TutorialStatus))
        {
            if (!played.Contains(chapter) && await stories.IsValidStoryEventNameAsync(chapter))
                return chapter;
        }
        return null;
    }

    private async Task EndTutorialAsync()
    {
        if (!variables.IsInitialTutorialDone && !await variables.SetAsync(ClientVariable.TutorialStatus, $"{(int)TutorialStatus.EndDone}"))
            logger.Log(nameof(StartStories), "The end of the tutorial isn't saved; it comes once more.");
        else
            device.LogTutorialComplete();
    }

    /// <summary>First the presents of the day: nobody unwraps them while somebody talks.</summary>
    private async Task WaitForQuietAsync()
    {
        var quiet = 0f;
        await Wait.Until(() =>
        {
            quiet = popups.GetCurrentPopup() is HomeCanvasView ? quiet + host.Time.Delta : 0;
            return quiet > (loginNews.LoginPayout is null || variables.IsBeingShownRound ? 0.5 : MostSecondsForPresents);
        }, host.ExitToken);
    }
}
