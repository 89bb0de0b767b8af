namespace Duskmere;

public sealed class StoryChatRequest : GameRequest
{
    public string? Character { get; set; }

    /// <summary>The affinity level whose reward is claimed.</summary>
    public int? Reward { get; set; }

    public StoryChatProgress? Progress { get; set; }
}
