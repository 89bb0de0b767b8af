namespace Duskmere;

public sealed class SnapshotRequest : GameRequest
{
    public string? Uid { get; set; }
}
