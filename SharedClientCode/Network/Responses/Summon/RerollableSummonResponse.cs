namespace Duskmere;

public sealed class RerollableSummonResponse : GameResponse
{
    /// <summary>One bundle for each reveal.</summary>
    public List<PackagePayout>? Roll { get; set; }
}
