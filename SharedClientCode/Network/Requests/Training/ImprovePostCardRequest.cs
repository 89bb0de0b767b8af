namespace Duskmere;

public sealed class ImprovePostCardRequest : ImproveCommonHeldItemRequest
{
    public string? PostCard { get; set; }
    public int BattleStatTrackIndexToAdd { get; set; }
    public int AwkToAdd { get; set; }

    public override bool CanImprove() => base.CanImprove() || BattleStatTrackIndexToAdd > 0 || AwkToAdd > 0;
}
