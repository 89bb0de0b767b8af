namespace Duskmere;

public sealed class SnapshotResponse : GameResponse
{
    public CollectionSnapshot? Snapshot { get; set; }
}
