/*
 * Shows a single notice and lets the player take it down. The view doesn't touch the board's list:
 * it only sets a flag, which the noticeboard reads once this popup has closed.
 */
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class NoticeViewModel : VisualViewModelBase
{
    [ObservableProperty] private Notice? notice;

    public bool IsTakenDown { get; set; }
}

public sealed class NoticeView : UICanvasComponentView<NoticeViewModel>
{
    [Inject] private IPopupFactory popups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    /// <summary>
    /// The notice is the first argument of the popup; without one it is left at its default.
    /// </summary>
    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Notice = GetUserObjectOrDefault<Notice>(userObjects, 0);

    [Wired]
    public async Task TakeDown()
    {
        if (!await popups.ShowConfirmationPopupOnTopForKeyAsync("Gallery/NoticeTakeDown", "Gallery/NoticeTakeDown"))
            return;
        // Set before closing, because the board checks it as soon as the exit is over.
        ViewModel.IsTakenDown = true;
        await popups.CloseThisPopupAsync(this);
    }
}
