namespace Duskmere;

public class ImproveCharacterRequest : GameRequest
{
    public string? Character { get; set; }
    public long XpToSpend { get; set; }
    public int LimitBreaksToAdd { get; set; }
    public int AwkToAdd { get; set; }
}
