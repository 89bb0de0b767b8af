namespace Duskmere;

/// <summary>A section of the conquest tower's map.</summary>
public sealed class ConquestTowerMapConfig
{
    public string Name { get; set; } = null!;
    public string MapNameKey { get; set; } = null!;
    public long StartFloor { get; set; }

    /// <summary>The last floor of the section itself.</summary>
    public long EndFloor { get; set; }

    public string MapAddress { get; set; } = null!;
    public string BackgroundName { get; set; } = null!;

    /// <summary>A route and its arguments, separated by commas: opened once, when the player first gets here.</summary>
    public string? PrePopup { get; set; }
}
