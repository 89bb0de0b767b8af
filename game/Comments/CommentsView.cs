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
        if (ViewModel.IsLoadingPage || ViewModel.IsLoadingVotes)
        {
            (ViewModel.IsSortedByAge ? recentTab : popularTab).Set(true, sendCallback: false);
            return;
        }
        ResetPaging();
        sort();
    }

    private async Task ExplainOnceAsync()
    {
        if (variables.Get(ClientVariable.CommentsWarning, "").Length > 0)
            return;
        if (await popupFactory.ShowPopupOnTopAsync<GenericHelpPopUpView>(tutorialMessageTitle, tutorialMessageDescription, tutorialMessageCloseButton) is not { } help)
            return;
        await help.WaitForExitAsync();
        await variables.SetAsync(ClientVariable.CommentsWarning, "0", forceSaveLocal: true);
    }
}

/// <summary>A comment with its replies.</summary>
/// <remarks>User objects: the comment, the season, and whether the reply begins with the author's name.</remarks>
public sealed class RepliesView : GenericCommentsView<RepliesViewModel>
{
    public static void Show(IPopupFactory popupFactory, StoryComment comment, EventFamilyDetails? details, bool attachName) =>
        popupFactory.ShowPopupOnTopAsync<RepliesView>(comment, details, attachName).Forget();

    public void DoAttachUserName(CommentMessageListElement? row)
    {
        if (row?.Item is not { } post)
            return;
        AttachUserName(post);
        Input.Focus();
    }

    /// <summary>All replies come in one answer, so there are no pages.</summary>
    public override void OnScrollChange(System.Numerics.Vector2 position) { }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        var comment = (StoryComment)userObjects![0]!;
        TryGetUserObject<EventFamilyDetails>(userObjects, 1, out var details);
        if (TryGetUserObject<bool>(userObjects, 2, out var attachName) && attachName)
            AttachUserName(comment);
        ViewModel.InitializeAsync(comment, details, ContentsProvider).Forget();
        BringBackText();
    }

    /// <summary>Focuses the input when the player has pressed "Reply".</summary>
    protected override void OnViewEnter(object?[]? userObjects)
    {
        if (Input.Text.Length > 0)
            Input.Focus();
    }

    private void AttachUserName(StoryReply post)
    {
        Input.Text += $"@{ContentsProvider.NameOf(post)} ";
        Input.CaretPosition = Input.Text.Length;
    }
}
