/*
 * Plays one chapter again in a popup that closes itself. The buttons act on the view model, whose
 * result ends the replay; the opener can await the same result through WaitForChoices.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <remarks>User objects: the chat's name, and the number of its chapter.</remarks>
public sealed class StoryChatOneShotView : StoryChatScreenView<StoryChatOneShotViewModel>
{
    [Authored] private CanvasGroup pauseButtonCanvas = null!;
    private IPopupFactory popups = null!;

    [Inject]
    public void Construct(IPopupFactory popupFactory) => popups = popupFactory;

    public Task<Dictionary<int, int>?> WaitForChoices() => ViewModel.WaitForChoices();

    [Wired]
    public void DoSkipCurrent()
    {
        // Notes the time, so that an Enter pressed to skip doesn't also pick an answer that
        // appears right after it.
        NoteKey();
        ViewModel.SkipCurrent();
    }

    [Wired]
    public void DoFullSkip() => ViewModel.SkipAllAsync().Forget();

    [Wired]
    public void DoPause()
    {
        ViewModel.Paused = !ViewModel.Paused;
        pauseButtonCanvas.Alpha = ViewModel.Paused ? 0.5f : 1;
    }

    public override bool PreventGlobalBackInput() => true;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        // Subscribes to the view model's events first, since Initialize shows the first line
        // before it waits for anything.
        base.OnViewInitialize(userObjects);
        if (userObjects?.ElementAtOrDefault(0) is not string chat)
            throw new InvalidOperationException("Nobody has told which chat to tell again.");
        ViewModel.Initialize(chat, userObjects.ElementAtOrDefault(1) as int? ?? 0);
        CloseAtEndAsync().Forget();
    }

    private async Task CloseAtEndAsync()
    {
        await ViewModel.WaitForChoices();
        // The result also completes when the view is left; by then there may be nothing to close.
        if (!IsDestroyed)
            await popups.CloseThisPopupAsync(this);
    }
}
