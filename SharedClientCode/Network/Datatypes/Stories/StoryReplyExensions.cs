/*
 * Tells comments from replies by runtime type and limits how long a text stays editable.
 */
using Duskmere;

namespace Brindle;

public static class StoryReplyExensions
{
    private const long EditableSeconds = 1800;

    public static bool IsComment(this StoryReply? reply) => reply is StoryComment;

    /// <summary>
    /// Plain negation of IsComment, so null counts as a reply.
    /// </summary>
    public static bool IsReply(this StoryReply? reply) => !reply.IsComment();

    /// <summary>
    /// The limit is inclusive: with Utx 1000, editing ends after 2800. Null gives false.
    /// </summary>
    public static bool CanEdit(this StoryReply? reply) =>
        reply != null && CommonUtils.UnixTimeSeconds() <= reply.Utx + EditableSeconds;
}
