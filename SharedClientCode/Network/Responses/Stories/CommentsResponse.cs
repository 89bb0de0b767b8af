namespace Duskmere;

public sealed class CommentsResponse : GameResponse
{
    public List<StoryComment>? Comments { get; set; }
    public List<StoryReply>? Replies { get; set; }
    public Dictionary<ulong, int>? MyCommentVotes { get; set; }
    public Dictionary<ulong, int>? MyReplyVotes { get; set; }
    public ulong CreatedID { get; set; }
    public int CommentsCount { get; set; }
}
