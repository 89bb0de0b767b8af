/*
 * Remembers whether a player saw or declined the review prompt, with the last review's time and
 * version.
 */
namespace Duskmere;

public sealed class GameReviewPromptStatus
{
    public bool ShownInitialPrompt { get; set; }
    public bool DeclinedToReview { get; set; }
    public long LastReviewTime { get; set; }
    public string? LastReviewVersion { get; set; }
}
