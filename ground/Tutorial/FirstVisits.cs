using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows a player round a screen on the first visit. The tour of the beginning comes first.</summary>
[GameService]
public sealed class FirstVisits(StoryEventService stories, PlayerSave save, AccountVariables variables, IPopupFactory popups, IInputService input)
{
    private const double SecondsOfQuiet = 0.6;

    private readonly Host host = Host.Current;

    /// <param name="done">What the chapter writes down at its end; whoever has got so far sees it no more.</param>
    public Task IntroduceAsync(IVisualBase screen, string chapter, ClientVariable variable, int done) =>
        IntroduceAsync(screen, chapter, () => !int.TryParse(variables.Get(variable, "0"), out var status) || status < done,
            isDeclined => isDeclined ? variables.SetAsync(variable, $"{done}") : Task.CompletedTask);

    /// <summary>Chapters without a number of their own are remembered in the save by their names.</summary>
    public Task IntroduceAsync(IVisualBase screen, string chapter) => IntroduceOnceAsync(screen, chapter, null);

    /// <summary>Only a line in passing, at once: nobody's press has to wait for it.</summary>
    public Task MentionAsync(IVisualBase screen, string chapter, Action onTold) => IntroduceOnceAsync(screen, chapter, onTold);

    private Task IntroduceOnceAsync(IVisualBase screen, string chapter, Action? onTold) =>
        IntroduceAsync(screen, chapter, () => save.Data?.GetCustomBool(chapter, otherwise: false) == false, _ =>
        {
            save.Data?.SetCustomBool(chapter, true);
            return save.WriteAsync();
        }, onTold);

    private async Task IntroduceAsync(IVisualBase screen, string chapter, Func<bool> isNew, Func<bool, Task> write, Action? onTold = null)
    {
        var isMention = onTold is not null;
        if (!IsDue())
            return;
        var (quiet, events) = (0f, host.Part<EventSystem>());
        await Wait.Until(() => isMention || screen.IsExited || (quiet = ReferenceEquals(popups.GetCurrentPopup(), screen) ? quiet + host.Time.Delta : 0) > SecondsOfQuiet && events.IsStill, host.ExitToken);
        if (screen.IsExited || !IsDue() || await StartAsync(chapter, isMention) is not { } presenter)
            return;
        if (isMention && !ReferenceEquals(popups.GetCurrentPopup(), screen))
            presenter.PassOver();
        if (!presenter.IsPassedOver)
            onTold?.Invoke();
        await presenter.WaitForExitAsync();
        if (!presenter.IsPassedOver)
            await write(presenter.IsDeclined);

        bool IsDue() => host.Part<StartDetour>() is { WithoutTutorial: false, Open: null } && variables.IsInitialTutorialDone && popups.FindTopPopup<TutorialEventView>() is null && isNew();
    }

    /// <summary>Whoever presses something while somebody is on the way doesn't find the lesson on another screen.</summary>
    private async Task<NLTutorialPresenter?> StartAsync(string chapter, bool isMention)
    {
        using var pause = isMention ? null : input.Block(nameof(FirstVisits));
        return await stories.StartStoryAsync(chapter) as NLTutorialPresenter;
    }
}
