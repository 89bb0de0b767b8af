using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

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
