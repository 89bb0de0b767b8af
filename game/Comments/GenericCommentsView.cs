using System.Numerics;
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The lower part of a thread's screen: the bar in which the player writes, and pages that come as the player scrolls.</summary>
public abstract class GenericCommentsView<ViewModelT> : WritingView<ViewModelT>
    where ViewModelT : CommentsViewModel
{
    private const float PagingInterval = 0.5f;
    private const float PagingStart = 0.2f;

    [Authored] private CommentsContentProvider contentsProvider = null!;

    /// <summary>Shows how much of the text's room is used.</summary>
    [Authored] private Label? counter;

    private int inputLimit;
    private float timeSinceLastRefresh;

    /// <summary>Until the next page is asked for: who has jumped to the end scrolls no more.</summary>
    private bool isNearEnd;

    protected CommentsContentProvider ContentsProvider => contentsProvider;
    protected override bool IsReady => ViewModel.CanSubmitComment;

    /// <summary>Characters that say more than a letter take the room of two.</summary>
    [Wired]
    public void SetTextLimit()
    {
        var text = Input.Text;
        var allowed = CommentLimit.LengthFor(text, inputLimit);
        if (text.Length > allowed)
        {
            var caret = Input.CaretPosition;
            Input.Text = text[..CommentLimit.CutBefore(text, allowed)];
            Input.CaretPosition = Math.Min(caret, Input.Text.Length);
        }
        if (counter is not null)
            counter.Text = $"{Input.Text.Length + CommonUtils.CountCJKCharacters(Input.Text)} / {inputLimit}";
    }

    /// <summary>The next page is on its way before the last one ends.</summary>
    [Wired]
    public virtual void OnScrollChange(Vector2 position)
    {
        isNearEnd = position.Y < PagingStart && contentsProvider.ContentLayoutTransform is { Parent: RectTransform view } posts && posts.Height > view.Height;
        if (!isNearEnd)
            timeSinceLastRefresh += Host.Time.Delta;
    }

    protected override Task<bool> PostAsync(string text) => ViewModel.SendMessage(text);

    protected void ResetPaging() => (timeSinceLastRefresh, isNearEnd) = (0, false);

    protected override void OnCreated()
    {
        base.OnCreated();
        inputLimit = CommentLimit.Of(Input);
        SetTextLimit();
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        if (!isNearEnd)
            return;
        timeSinceLastRefresh += Host.Time.Delta;
        if (timeSinceLastRefresh < PagingInterval || ViewModel.IsLoadingPage)
            return;
        ResetPaging();
        ViewModel.LoadNextPage();
    }
}

/// <summary>How long a post may be.</summary>
public static class CommentLimit
{
    private const int Default = 500;

    public static int Of(TextField field) => field.CharacterLimit > 0 ? field.CharacterLimit : Default;

    /// <summary>Chinese and Japanese characters count twice.</summary>
    public static int LengthFor(string text, int limit) => Math.Max(limit / 2, limit - CommonUtils.CountCJKCharacters(text));

    /// <summary>No character is cut in two.</summary>
    public static int CutBefore(string text, int length) => length > 0 && char.IsHighSurrogate(text[length - 1]) ? length - 1 : length;
}
