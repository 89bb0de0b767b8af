using Duskmere;

namespace Nightlore.Server;

/// <summary>Stores a player's rating of the game, or that the player was asked for one.</summary>
internal sealed class FeedbackHandler : RequestHandler<FeedbackRequest, FeedbackResponse>
{
    private const int LongestComment = 4096;

    public override FeedbackResponse Answer(FeedbackRequest request, Call call)
    {
        if (request.Comment is { Length: > LongestComment })
            throw new Refusal(APIExceptionConstants.NOT_ALLOWED);
        if (request.Status is { } status)
        {
            call.Player.Record.ReviewPromptStatus = status;
            call.Player.SaveRecord();
        }
        else
        {
            var likes = new[] { request.FeedbackOne, request.FeedbackTwo, request.FeedbackThree, request.FeedbackFour };
            call.World.Store(call.Player.Uid, new Feedback { At = call.Now, Likes = likes, Comment = request.Comment });
        }
        return new();
    }
}

/// <summary>A player's latest feedback.</summary>
public sealed class Feedback
{
    public long At { get; set; }

    /// <summary>In the order of the questions.</summary>
    public bool[] Likes { get; set; } = [];

    public string? Comment { get; set; }
}
