/*
 * Defines the entries in the lists of CollectionSnapshot. Characters and post cards carry a type
 * and an Awk number, while spirits, accessories and sub accessories carry an ID, which can tell
 * two of one type apart.
 */
namespace Duskmere;

public sealed class CollectionSnapshotMob
{
    public string Type { get; set; } = null!;
    public int Awk { get; set; }
}

public sealed class CollectionSnapshotPostCard
{
    public string Type { get; set; } = null!;
    public int Awk { get; set; }
}

public sealed class CollectionSnapshotSpirit
{
    public string Type { get; set; } = null!;
    public string ID { get; set; } = null!;
}

public sealed class CollectionSnapshotAccessory
{
    public string Type { get; set; } = null!;
    public string ID { get; set; } = null!;
}

public sealed class CollectionSnapshotSubAccessory
{
    public string Type { get; set; } = null!;
    public string ID { get; set; } = null!;
}
