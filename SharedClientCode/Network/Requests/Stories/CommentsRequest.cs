namespace Duskmere;

/// <summary>One action on the comments of a story or on the replies to one of them.</summary>
public sealed class CommentsRequest : GameRequest
{
    public bool MyVotes { get; set; }
    public string? StoryID { get; set; }
    public ulong? CommentID { get; set; }
    public ulong? ReplyID { get; set; }
    public bool ListComments { get; set; }
    public bool SortByAge { get; set; }
    public int CommentsPageNumber { get; set; }
    public bool CommentsCount { get; set; }
    public bool ListReplys { get; set; }
    public bool PostComment { get; set; }
    public bool PostReply { get; set; }

    /// <summary>1 puts <see cref="Text"/> in place of the old text.</summary>
    public int? EditComment { get; set; }

    public int? EditReply { get; set; }

    /// <summary>0 takes the vote back.</summary>
    public int? VoteComment { get; set; }

    public int? VoteReply { get; set; }

    [Secret]
    public string? Text { get; set; }

    public string? Lang { get; set; }
    public bool DeleteComment { get; set; }
    public bool DeleteReply { get; set; }
}
