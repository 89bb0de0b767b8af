/*
 * The common content of replies and comments, left unsealed because StoryComment derives from it.
 */
namespace Duskmere;

public class StoryReply
{
    public ulong ID { get; set; }
    public string? Text { get; set; }
    public string? Uid { get; set; }
    public string? Username { get; set; }
    public string? Favorite { get; set; }
    /// <summary>
    /// Unix seconds; CanEdit measures the editing period from here.
    /// </summary>
    public long Utx { get; set; }
    public int UpVotes { get; set; }
    public int DownVotes { get; set; }
    public bool Edited { get; set; }
}
