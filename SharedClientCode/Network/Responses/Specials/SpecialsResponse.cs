namespace Duskmere;

public sealed class SpecialsResponse : GameResponse
{
    public List<SpecialDetail>? Specials { get; set; }
    public long Refresh { get; set; }

    /// <summary>By name.</summary>
    public Dictionary<string, Fountain>? Fountains { get; set; }
}
