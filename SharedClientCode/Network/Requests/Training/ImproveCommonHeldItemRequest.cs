namespace Duskmere;

public class ImproveCommonHeldItemRequest : GameRequest
{
    public string? HeldBy { get; set; }
    public int HistoryLevelsToAdd { get; set; }
    public int ArcaneLevelsToAdd { get; set; }
    public int PeculiarityRanksToAdd { get; set; }

    public virtual bool CanImprove() => HistoryLevelsToAdd > 0 || ArcaneLevelsToAdd > 0 || PeculiarityRanksToAdd > 0;
}
