/*
 * Adds a reply count to StoryReply; its type alone marks a comment.
 */
namespace Duskmere;

public sealed class StoryComment : StoryReply
{
    public int ReplyCount { get; set; }
}
