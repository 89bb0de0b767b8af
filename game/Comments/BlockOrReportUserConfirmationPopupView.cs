/*
 * Runs the popup in which a player confirms a block or reports somebody. The opener awaits
 * WaitForUserInputAsync, which a button or the popup's destruction completes through one shared
 * task source. Reporting goes through the view model and leaves the popup open, so the player can
 * still choose afterwards. The view itself never blocks; it only hands back the answer.
 */
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class BlockOrReportUserConfirmationViewModel(NetworkService networkService, PopupFactory popupFactory) : VisualViewModelBase
{
    /// <summary>Whether the player has been reported, which is possible once.</summary>
    [ObservableProperty] private bool reported;
    /// <summary>
    /// Set while a report is on its way, when Reported is still false; without it a second tap
    /// would send another one.
    /// </summary>
    private bool isReporting;

    public async Task HandleReportAsync(string uid)
    {
        if (Reported || isReporting)
            return;
        isReporting = true;
        // The flag is cleared even if the request throws, so a failed report can be tried again.
        // After a success, Reported keeps further ones out.
        try
        {
            Reported = await networkService.Do(new UserSettingsRequest { Report = uid }).FetchGoodAsync<UserSettingsResponse>() is not null;
        }
        finally
        {
            isReporting = false;
        }
        if (Reported)
            await popupFactory.ShowWarningPopupOnTopForKeyAsync("FriendsReportedSuccess", waitForClose: true);
    }
}

/// <summary>Asks whether to block a player, and offers to report that player. The opener does the blocking.</summary>
/// <remarks>User object: the player's id.</remarks>
public sealed class BlockOrReportUserConfirmationPopupView : UICanvasComponentView<BlockOrReportUserConfirmationViewModel>
{
    [Authored] private Button ConfirmButton = null!;
    [Authored] private Button CancelButton = null!;
    [Authored] private Button ReportButton = null!;
    /// <summary>
    /// Takes one result only; whichever of the buttons or OnDestroyed comes first decides.
    /// </summary>
    private readonly FrameTaskSource<bool> answer = new();
    private PopupFactory popupFactory = null!;

    public string Uid { get; private set; } = "";
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Inject]
    public void Construct(PopupFactory popups) => popupFactory = popups;

    /// <summary>Completes when the popup has closed, with true only when the player has confirmed.</summary>
    public async Task<bool> WaitForUserInputAsync()
    {
        var blocks = await answer.Task;
        await WaitForExitAsync();
        return blocks;
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        // A missing or non-string user object becomes an empty id instead of an exception.
        Uid = userObjects?.ElementAtOrDefault(0) as string ?? "";
        ConfirmButton.OnClick.AddListener(() => Answer(true));
        CancelButton.OnClick.AddListener(() => Answer(false));
        ReportButton.OnClick.AddListener(() => ViewModel.HandleReportAsync(Uid).Forget());
    }

    protected override void OnDestroyed()
    {
        // Without this, a popup destroyed unanswered would leave its opener waiting forever. After
        // an answer it changes nothing.
        answer.TrySetResult(false);
        base.OnDestroyed();
    }

    private void Answer(bool blocks)
    {
        // Only the first answer closes the popup, so a quick second tap can't start another
        // closing.
        if (answer.TrySetResult(blocks))
            popupFactory.CloseThisPopupAsync(this).Forget();
    }
}
