using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Plays a screen's short tutorial on the player's first visit, once the first tutorial is over.</summary>
[GameService]
public sealed class FirstVisits(StoryEventService stories, AccountVariables variables, IPopupFactory popups, IInputService input)
{
    private const double SecondsOfQuiet = 0.6;

    private readonly Host host = Host.Current;

    /// <param name="done">The step that the chapter saves at its end; from there on it doesn't come again.</param>
    /// <param name="prepare">Brings back what the chapter points at, and the player may have hidden.</param>
    public async Task IntroduceAsync(IVisualBase screen, string chapter, ClientVariable variable, int done, Action prepare)
    {
        if (!IsDue())
            return;
        var (quiet, events) = (0f, host.Part<EventSystem>());
        await Wait.Until(() => screen.IsExited
            || (quiet = ReferenceEquals(popups.GetCurrentPopup(), screen) ? quiet + host.Time.Delta : 0) > SecondsOfQuiet && events.IsStill, host.ExitToken);
        if (screen.IsExited || !IsDue())
            return;
        prepare();
        if (await StartAsync(chapter) is not { } presenter)
            return;
        await presenter.WaitForExitAsync();
        if (presenter.IsSkipped)
            await variables.SetAsync(variable, $"{done}");

        bool IsDue() => host.Part<StartDetour>() is { WithoutTutorial: false, Open: null } && variables.IsInitialTutorialDone
            && popups.FindTopPopup<TutorialEventView>() is null
            && (!int.TryParse(variables.Get(variable, "0"), out var status) || status < done);
    }

    /// <summary>Blocks input while the lesson loads, so that it can't open over another screen.</summary>
    private async Task<NLTutorialPresenter?> StartAsync(string chapter)
    {
        using var pause = input.Block(nameof(FirstVisits));
        return await stories.StartStoryAsync(chapter) as NLTutorialPresenter;
    }
}
