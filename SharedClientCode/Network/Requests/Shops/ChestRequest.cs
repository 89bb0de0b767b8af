namespace Duskmere;

public sealed class ChestRequest : GameRequest
{
    public string? Open { get; set; }
    public int Count { get; set; }

    /// <summary>The chest whose details are asked for.</summary>
    public string? ChestClient { get; set; }
}
