/*
 * A list of notices whose rows open a popup. NoticeboardViewModel fills the list on entering, and
 * Read shows a NoticeView for the pressed row, waits for it to close and removes the notice if it
 * was taken down.
 */
using Brindle;
using CommunityToolkit.Mvvm.Input;

namespace Nightlore;

// The example of docs/screens.md: a list whose rows open a popup.

public sealed record Notice(string Title, string Text, long Until);

public sealed partial class NoticeboardViewModel(IPopupFactory popups, ITimeService time) : VisualViewModelBase
{
    public ListModel<Notice> Notices { get; } = [];

    /// <summary>
    /// Adds 30 notices: two written out and one for each of the stairs 3 to 30, enough to make the
    /// list scroll. Their ends differ, from 7,200 to 120,000 after now.
    /// </summary>
    public override void OnEntered()
    {
        Notices.Add(new("Found: one left glove", "It answers to Gerald.", time.NowUTX + 7_200));
        Notices.Add(new("The soup is back", "We are as surprised as you are.", time.NowUTX + 90_000));
        for (var stair = 3; stair <= 30; stair++)
            Notices.Add(new($"Stair {stair} is out", "Please hop.", time.NowUTX + stair * 4_000));
    }

    [RelayCommand]
    private async Task Read(int row)
    {
        // Kept before the waiting starts, so the removal goes by the notice and not by a row
        // number that may have shifted.
        var notice = Notices[row];
        if (await popups.ShowPopupOnTopAsync<NoticeView>(notice) is not { } view)
            return;
        await view.WaitForExitAsync();
        if (view.ViewModel.IsTakenDown)
            Notices.Remove(notice);
    }
}

public sealed class NoticeboardView : UICanvasComponentView<NoticeboardViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;
}

public sealed class NoticeCell : ListElementT<Notice>;

[DefaultListElement(typeof(NoticeCell))]
public sealed class NoticeList : ListModelContentProvider<Notice>;
