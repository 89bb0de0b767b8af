using System.Numerics;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Base of the screens with comments: the input bar, and pages that load as the player scrolls.</summary>
public abstract class GenericCommentsView<ViewModelT> : WritingView<ViewModelT>
    where ViewModelT : CommentsViewModel
{
    private const float PagingInterval = 0.5f;
    private const float PagingStart = 0.2f;

    [Authored] private CommentsContentProvider contentsProvider = null!;

    /// <summary>Shows how many characters are used.</summary>
    [Authored] private Label? counter;

    private int inputLimit;
    private float timeSinceLastRefresh;

    /// <summary>Whether to fetch the next page without further scrolling: a player who has jumped to the end scrolls no more.</summary>
    private bool isNearEnd;

    protected CommentsContentProvider ContentsProvider => contentsProvider;
    protected override bool IsReady => ViewModel.CanSubmitComment;

    /// <summary>Cuts the typed text at its limit, which is lower for Chinese and Japanese.</summary>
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

    /// <summary>Fetches the next page before the last row is reached.</summary>
    [Wired]
    public virtual void OnScrollChange(Vector2 position)
    {
        isNearEnd = position.Y < PagingStart && contentsProvider.ContentLayoutTransform is { Parent: RectTransform view } posts && posts.Height > view.Height;
        if (!isNearEnd)
            timeSinceLastRefresh += Host.Time.Delta;
    }

    protected override Task<bool> PostAsync(string text) => ViewModel.SendMessage(text);

    /// <summary>For a text that failed after its screen was closed.</summary>
    protected void BringBackText()
    {
        if (ViewModel.TakeLeftBehind() is { } text)
            (Input.Text, Input.CaretPosition) = (text, text.Length);
    }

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

/// <summary>The most characters of a post.</summary>
public static class CommentLimit
{
    private const int Default = 500;

    public static int Of(TextField field) => field.CharacterLimit > 0 ? field.CharacterLimit : Default;

    /// <summary>Chinese and Japanese characters count twice.</summary>
    public static int LengthFor(string text, int limit) => Math.Max(limit / 2, limit - CommonUtils.CountCJKCharacters(text));

    /// <summary>The length at which a text can be cut without splitting a character.</summary>
    public static int CutBefore(string text, int length) => length > 0 && char.IsHighSurrogate(text[length - 1]) ? length - 1 : length;
}
