namespace Nightlore.Studio;

/// <summary>A lock of hair: its outline, and the dark and light strands inside it. The origin is the middle of the line between the eyes.</summary>
public sealed record Lock(Dot[] Shape)
{
    public Dot[][] Dark { get; init; } = [];
    public Dot[][] Light { get; init; } = [];
    /// <summary>Whether the lock hangs down. Its end is darker then.</summary>
    public bool Long { get; init; }
    /// <summary>Whether the lock is tied with a ribbon in the house's colour.</summary>
    public bool Tie { get; init; }
    /// <summary>Whether the lock is behind the head but in the light, as a bun is.</summary>
    public bool Top { get; init; }
    /// <summary>Whether the hair is shorn, so that its darker tone is visible.</summary>
    public bool Shorn { get; init; }
    /// <summary>Whether the lock is surrounded by others. It has no light on its edge then, which would look like an outline.</summary>
    public bool Inner { get; init; }
}

/// <param name="Big">Whether the hair is wide at the sides. Only its upper edge is in the light then.</param>
public sealed record HairStyle(Lock[] Back, Lock[] Front, bool Big = false);
