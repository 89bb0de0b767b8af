namespace Duskmere;

public sealed class ImproveAccessoryRequest : ImproveCommonHeldItemRequest
{
    public string? Accessory { get; set; }
    public int BattleStatIndexToAdd { get; set; }

    public override bool CanImprove() => base.CanImprove() || BattleStatIndexToAdd > 0;
}
