using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Plays the tutorial, chapter by chapter. Each chapter saves its step at the end, so a player who leaves in the middle begins
/// with that chapter the next time. Chapters without a story are skipped.
/// </summary>
[GameService]
public sealed class StartStories(
    StoryEventService stories, PlayerProfile player, PlayerSave save, AccountVariables variables,
    HomeChoice homeChoice, LoginNews loginNews, IHomeNavigation navigation, PopupFactory popups, ILogger logger,
    TutorialRelogin relogin, IInputService input) : IStartStories
{
    private const string OpeningComicSeenKey = "OpeningComicSeen";
    private const double MostSecondsForPresents = 5;

    /// <summary>Another one may begin at once.</summary>
    private const float SecondsAfterFight = 0.5f;

    private readonly Host host = Host.Current;

    /// <summary>Plays the first night from the last saved step. Accounts from before it existed have seen the opening comic, and go home.</summary>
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
            // An error in the first night must not keep the player out of the game.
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
            if (presenter.IsSkipped)
            {
                await EndSkippedAsync(next);
                await WaitForFightAsync();
            }
        }
    }

    /// <summary>A skipped chapter counts as read, and still brings what it has for every player.</summary>
    private async Task EndSkippedAsync(string chapter)
    {
        await AskNamesAsync();
        await SendFirstLetterAsync();
        var end = TutorialChapters.EndOf(chapter);
        if (end == TutorialStatus.EndDone)
            await relogin.RunAsync();
        else if (variables.TutorialStatus < end)
            await variables.SetAsync(ClientVariable.TutorialStatus, $"{(int)end}");
    }

    /// <summary>The next chapter would close a fight that the player goes on watching, or is about to begin.</summary>
    private Task WaitForFightAsync()
    {
        var quiet = SecondsAfterFight;
        return Wait.Until(() =>
        {
            quiet = IsFightAhead() ? 0 : quiet + host.Time.Delta;
            return quiet >= SecondsAfterFight || stories.IsOver;
        }, host.ExitToken);
    }

    /// <summary>While input is blocked, a fight may be on its way from the server.</summary>
    private bool IsFightAhead() => host.Part<EventSystem>().Blocks.IsBlocked || popups.FindTopEntry(
        static x => x.Settings.Name == "BattleConfirmation" || x.Settings.ViewType?.IsAssignableTo(typeof(IFight)) == true) is not null;

    /// <summary>Asks for the names that stories use.</summary>
    private async Task AskNamesAsync()
    {
        if (player.PrivateName.Length == 0)
            await TutorialNamesTextInputView.AskAsync(popups);
    }

    /// <summary>Brings the first ten guests.</summary>
    private async Task SendFirstLetterAsync()
    {
        if (variables.TutorialStatus < TutorialStatus.SummonTutorialDone
            && await SummonTutorialView.ShowAsync(popups, homeChoice.FavoriteMobNameShort ?? "") is { } letter)
        {
            await letter.WaitForExitAsync();
        }
    }

    /// <summary>Blocks input while a chapter loads: a press would go to a screen that is about to change.</summary>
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

    /// <summary>Waits until home has been on top for a moment, so that the day's presents come before the tutorial.</summary>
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
