namespace Nightlore.Engine;

/// <summary>What the frames are painted with.</summary>
public enum PaintingKind
{
    /// <summary>The graphics card, else OpenGL in software, else plain memory.</summary>
    Best,
    OpenGl,
    Memory,
}

public sealed record WindowOptions
{
    public string Title { get; init; } = "Nightlore";

    /// <summary>Width and height as the desktop counts them; what fits the desktop if left out.</summary>
    public (int Width, int Height)? Size { get; init; }

    public bool FullScreen { get; init; }

    /// <summary>Needs no display; nothing can be seen but in screenshots.</summary>
    public bool Offscreen { get; init; }

    public PaintingKind Painting { get; init; }

    /// <summary>See <see cref="Display.RepaintsAll"/>.</summary>
    public bool RepaintsAll { get; init; }

    public Texture? Icon { get; init; }
}
