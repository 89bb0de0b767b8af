namespace Duskmere;

public sealed class AlchemyResponse : GameResponse
{
    /// <summary>The gold obtained.</summary>
    public long Converted { get; set; }

    public int ExistingAlchemyCount { get; set; }
}
