namespace Brindle.Battle;

public sealed class PostCard : Model, IEquipableModel
{
    public Element Element { get; set; }
    public MonsterRarity Rarity { get; set; }

    /// <summary>The character who gets more out of this card than others.</summary>
    public string? LinkTarget { get; set; }

    public string PresetTrack { get; set; } = null!;
    public bool Visible { get; set; }

    /// <summary>Moves the picture up or down.</summary>
    public int YOffset { get; set; }

    public string Icon => Name ?? "";

    public string WideIcon => "W" + Name;

    public string FullSizeWideImage => $"FS{Name}[Wide]";
}
