/*
 * Groups a player's holdings by kind: lists of small entries, and for gems a number by string key.
 * Each collection may be null, so readers must check before looping.
 */
namespace Duskmere;

/// <summary>A player's characters and equipment in short form.</summary>
public sealed class CollectionSnapshot
{
    public List<CollectionSnapshotMob>? Mobs { get; set; }
    public List<CollectionSnapshotPostCard>? PostCards { get; set; }
    public List<CollectionSnapshotSpirit>? Spirit { get; set; }
    public List<CollectionSnapshotAccessory>? Accessories { get; set; }
    public List<CollectionSnapshotSubAccessory>? SubAccessories { get; set; }
    public Dictionary<string, int>? Gems { get; set; }
}
