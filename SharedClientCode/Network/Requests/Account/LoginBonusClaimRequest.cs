namespace Duskmere;

public sealed class LoginBonusClaimRequest : GameRequest
{
    public int TrackPosition { get; set; }

    /// <summary>From the track for new players.</summary>
    public bool Beginner { get; set; }
}
