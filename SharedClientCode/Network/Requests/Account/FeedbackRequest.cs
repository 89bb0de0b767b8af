/*
 * Sends a player's answers to the review prompt.
 */
namespace Duskmere;

public sealed class FeedbackRequest : GameRequest
{
    /// <summary>
    /// Null is distinct from every status, whereas the four flags below can't tell unset from
    /// false.
    /// </summary>
    public GameReviewPromptStatus? Status { get; set; }
    public bool FeedbackOne { get; set; }
    public bool FeedbackTwo { get; set; }
    public bool FeedbackThree { get; set; }
    public bool FeedbackFour { get; set; }

    [Secret]
    public string? Comment { get; set; }
}
