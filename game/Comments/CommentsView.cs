/*
 * Shows one season's comments as a popup and lets the player switch between the popular and the
 * recent order. Opening it takes the season from the first user object, starts the one-time
 * explanation and the view model's loading without waiting for either, and then puts back a text
 * that failed to send earlier. A tab press goes through DoSort to ChangeSort, which passes the
 * sort on to the view model or puts the tab back.
 */
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The comments on a season.</summary>
/// <remarks>User object: the season.</remarks>
public sealed class CommentsView : GenericCommentsView<CommentsViewModel>
{
    [Authored] private Tab popularTab = null!;
    [Authored] private Tab recentTab = null!;
    [Authored] private string tutorialMessageTitle = "CommentTutorialTitle";
    [Authored] private string tutorialMessageDescription = "CommentTutorialDescription";
    [Authored] private string tutorialMessageCloseButton = "CommentTutorialClose";
    private PopupFactory popupFactory = null!;
    private AccountVariables variables = null!;

    public static void Show(IPopupFactory popupFactory, EventFamilyDetails details) => popupFactory.ShowPopupOnTopAsync<CommentsView>(details).Forget();

    [Inject]
    public void Construct(PopupFactory popups, AccountVariables variables) => (popupFactory, this.variables) = (popups, variables);

    [Wired]
    public void DoSort(Tab chosen)
    {
        if (chosen == recentTab)
            DoSortByAge();
        else
            DoSortByPopular();
    }

    public void DoSortByPopular() => ChangeSort(ViewModel.SortByPopular);

    public void DoSortByAge() => ChangeSort(ViewModel.SortByAge);

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        TryGetUserObject<EventFamilyDetails>(userObjects, 0, out var details);
        ExplainOnceAsync().Forget();
        ViewModel.InitializeAsync(details, ContentsProvider).Forget();
        BringBackText();
    }

    /// <summary>While a page is loading, or about to, the order can't change: the page belongs to it.</summary>
    private void ChangeSort(Action sort)
    {
        // A page still on its way would be added to the list of the new order. The tab of the
        // current order is set without callback, so DoSort doesn't run again.
        if (ViewModel.IsLoadingPage || ViewModel.IsLoadingVotes)
        {
            (ViewModel.IsSortedByAge ? recentTab : popularTab).Set(true, sendCallback: false);
            return;
        }
        // Cleared first, or the next update could fetch a further page of an order that nobody has
        // scrolled yet.
        ResetPaging();
        sort();
    }

    private async Task ExplainOnceAsync()
    {
        // Only the length counts, so the "0" stored below means that the explanation was seen.
        if (variables.Get(ClientVariable.CommentsWarning, "").Length > 0)
            return;
        if (await popupFactory.ShowPopupOnTopAsync<GenericHelpPopUpView>(tutorialMessageTitle,
            tutorialMessageDescription, tutorialMessageCloseButton) is not { } help)
        {
            return;
        }
        await help.WaitForExitAsync();
        await variables.SetAsync(ClientVariable.CommentsWarning, "0", forceSaveLocal: true);
    }
}
