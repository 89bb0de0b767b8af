namespace Duskmere;

public sealed class ImproveSubAccessoryRequest : ImproveCommonHeldItemRequest
{
    public string? SubAccessory { get; set; }
    public int BattleStatIndexToAdd { get; set; }

    public override bool CanImprove() => base.CanImprove() || BattleStatIndexToAdd > 0;
}
