namespace Duskmere;

public sealed class SpecialsResponse : GameResponse
{
    public List<SpecialDetail>? Specials { get; set; }
    public long Refresh { get; set; }
}
