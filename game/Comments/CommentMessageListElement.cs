/*
 * Shows one post as a list row and passes the player's taps on. When the list gives the row an
 * item, HandleAfterItemChanged builds a new CommentMessageViewModel from the post and from the
 * name and picture that the CommentsContentProvider finds. Votes and ownership aren't stored in
 * the row but asked of the provider on each reading. Likes, edits, deletions and profile taps go
 * through Run to commands bound from outside, while replies go to the open RepliesView or open one
 * through the provider.
 */
using System.Globalization;
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A post as its row shows it.</summary>
/// <param name="favorite">The character in the author's picture. The server sends any name, so only known ones become an address.</param>
public sealed class CommentMessageViewModel(StoryReply post, string? author, Monster? favorite, int maxReplyCountDisplay) : ObservableModel
{
    private const string DefaultIcon = "Hero01";

    public StoryReply StoryReply => post;
    /// <summary>
    /// An unknown or missing favorite falls back to the default: Thumbnails/Hero01.png[Square].
    /// </summary>
    public string IconAddress => $"Thumbnails/{favorite?.Name ?? DefaultIcon}.png[Square]";

    /// <summary>The character whose house colours the row has.</summary>
    public string? Character => favorite?.CharacterName;

    public string? DisplayName => author;
    public string? Body => post.Text;
    public long Utx => post.Utx;
    public bool Edited => post.Edited;
    public long LikesCount => post.UpVotes;
    public bool HideLikesCount => post.UpVotes == 0;
    /// <summary>
    /// Only a StoryComment carries a count; a reply gives 0, so HasReplies is false for it.
    /// </summary>
    public int ReplyCount => (post as StoryComment)?.ReplyCount ?? 0;
    /// <summary>
    /// With a limit of 999, 999 replies show as "999" and 1000 as "999+".
    /// </summary>
    public string ReplyCountText => ReplyCount > maxReplyCountDisplay ? $"{maxReplyCountDisplay}+" : ReplyCount.ToString(CultureInfo.InvariantCulture);
    public bool HasReplies => ReplyCount > 0;
    public bool IsComment => post.IsComment();
    public bool IsReply => post.IsReply();
}

/// <summary>A row with a post and the player's vote; the player's own posts have a menu to change them.</summary>
public sealed class CommentMessageListElement : ListElementT<StoryReply>
{
    [Authored] private PropertyBindingReference<IRelayCommand<(StoryReply, int)>> m_LikeCommand = new("");
    [Authored] private PropertyBindingReference<IRelayCommand<StoryReply>> m_ProfileCommand = new("");
    [Authored] private PropertyBindingReference<IRelayCommand<StoryReply>> m_EditCommand = new("");
    [Authored] private PropertyBindingReference<IRelayCommand<StoryReply>> m_DeleteCommand = new("");
    [Authored] private int maxDisplayCount = 999;
    [Authored] private float commentLeftPadding = 50;
    [Authored] private float replyLeftPadding = 200;
    private CommentMessageViewModel? message;
    private bool doShowSettings;

    public CommentMessageViewModel? Message { get => message; private set => SetProperty(ref message, value); }

    /// <summary>Whether the row's menu is open.</summary>
    public bool DoShowSettings { get => doShowSettings; private set => SetProperty(ref doShowSettings, value); }

    /// <summary>
    /// Without a provider or a post this and UserDisliked are both false, as they are for a post
    /// without a vote.
    /// </summary>
    public bool UserLiked => Provider?.GetVote(Item) == 1;
    public bool UserDisliked => Provider?.GetVote(Item) == -1;
    public bool IsMyComment => Item is not null && Provider?.IsMyComment(Item) == true;
    public bool CanEdit => Item.CanEdit();

    /// <summary>Whether the row offers replies that this screen doesn't show.</summary>
    public bool OpensReplies => Message is { HasReplies: true } && Provider?.RootCanvasView is not RepliesView;

    /// <summary>
    /// Null when the row sits in a list with another kind of provider; the members that use it then
    /// give false or null, or do nothing.
    /// </summary>
    private CommentsContentProvider? Provider => ContentProvider as CommentsContentProvider;

    /// <summary>
    /// Item may be null here and in the handlers below; Run checks it before the argument reaches a
    /// command.
    /// </summary>
    [Wired]
    public void DoLike() => Run(m_LikeCommand, (Item!, 1));

    [Wired]
    public void DoDislike() => Run(m_LikeCommand, (Item!, -1));

    [Wired]
    public void DoProfile() => Run(m_ProfileCommand, Item!);

    /// <summary>
    /// The menu closes even if Run finds no command or may not execute it.
    /// </summary>
    [Wired]
    public void DoEdit()
    {
        Run(m_EditCommand, Item!);
        DoReset();
    }

    [Wired]
    public void DoDelete()
    {
        Run(m_DeleteCommand, Item!);
        DoReset();
    }

    [Wired]
    public void DoToggleSettings() => DoShowSettings = !DoShowSettings;

    [Wired]
    public void DoReset() => DoShowSettings = false;

    /// <summary>Answers a reply by naming its author. On a comment it opens the replies; without any, the answer names the comment's author.</summary>
    [Wired]
    public void DoReply()
    {
        if (Provider?.RootCanvasView is RepliesView replies)
            replies.DoAttachUserName(this);
        else
            DoOpenRepliesPopup(attachName: Message is { HasReplies: false });
    }

    /// <summary>
    /// The provider ignores a null post and one that isn't a StoryComment, so only comments open a
    /// popup.
    /// </summary>
    public void DoOpenRepliesPopup(bool attachName) => Provider?.DoOpenRepliesPopup(Item, attachName);

    protected override void HandleAfterItemChanged(StoryReply? old, StoryReply? value)
    {
        // The row may have shown another post before, whose open menu must not carry over to this
        // one.
        DoReset();
        Message = value is null ? null : new(value, Provider?.NameOf(value), Provider?.FavoriteOf(value), maxDisplayCount);
        if (value is not null && GetComponent<LinearGroup>() is { } row)
            row.Inset = row.Inset with { Left = value.IsComment() ? commentLeftPadding : replyLeftPadding };
        // These are computed from Item, Message and the provider, so nothing else in the row
        // announces their change; they come after Message, which OpensReplies reads.
        OnPropertyChanged(nameof(IsMyComment));
        OnPropertyChanged(nameof(UserLiked));
        OnPropertyChanged(nameof(UserDisliked));
        OnPropertyChanged(nameof(CanEdit));
        OnPropertyChanged(nameof(OpensReplies));
    }

    /// <summary>
    /// Looks the command up at each tap and does nothing without an item, without a command or when
    /// CanExecute refuses the argument.
    /// </summary>
    private void Run<T>(PropertyBindingReference<IRelayCommand<T>> reference, T argument)
    {
        if (Item is not null && reference.GetValueNoBinding(this) is { } command && command.CanExecute(argument))
            command.Execute(argument);
    }
}
