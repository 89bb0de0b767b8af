namespace Duskmere;

/// <summary>Something stored that the server has deleted.</summary>
public sealed class DeletedThingsIncidental : Incidental
{
    /// <summary>"MonsterItem", "SpiritItem", "AccessoryItem", "SubAccessoryItem", "PostCardItem" or "GuildItem".</summary>
    public string? Name { get; set; }

    /// <summary>A prefix for the kind, "#" and the owner's user id.</summary>
    public string? PK { get; set; }

    /// <summary>For an item: its id.</summary>
    public string? SK { get; set; }

    public string? Uid => HashIndex < 0 ? null : PK![(HashIndex + 1)..];

    /// <summary>The prefix with its "#".</summary>
    public string? Kind => HashIndex < 0 ? null : PK![..(HashIndex + 1)];

    private int HashIndex => PK?.IndexOf('#') ?? -1;

    public bool IsValid() => !string.IsNullOrEmpty(Name) && !string.IsNullOrEmpty(SK) && HashIndex >= 0;
}
