using System.Numerics;

namespace Nightlore;

/// <summary>How hard it rains. All but the name and the backdrop are for the drops on the pane.</summary>
public sealed record RainfallControlParameters(string Name, float Intensity, float Count)
{
    /// <summary>What scripts can ask for.</summary>
    public static RainfallControlParameters[] Usual { get; } = [new("Light", 0.33f, 20), new("Moderate", 0.66f, 40), new("Heavy", 1, 60)];

    public float TrailSpeed { get; init; } = 0.1f;
    public float TrailStrength { get; init; } = 0.1f;
    public float DropletStrength { get; init; } = 0.5f;

    /// <summary>Between these parts of the picture's width and height the drops can be seen fully.</summary>
    public Vector2 VisibilityEdge { get; init; } = new(0.1f, 0.9f);
    public string BackdropAddress { get; init; } = $"RainfallBackdrop_{Name}";
    public bool DontDistortScreen { get; init; }
    public bool DontUseBackdrop { get; init; }

    public static RainfallControlParameters? Find(IEnumerable<RainfallControlParameters> levels, string name) =>
        levels.FirstOrDefault(x => x.Name.Equals(name, StringComparison.OrdinalIgnoreCase));
}
