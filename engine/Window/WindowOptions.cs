namespace Nightlore.Engine;

/// <summary>What the frames are painted with.</summary>
public enum PaintingKind
{
    /// <summary>The graphics card; without one OpenGL in software or plain memory, whichever is faster.</summary>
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

    /// <summary>Remembers from start to start which way is faster without a graphics card. Without it that is not measured, and OpenGL is taken.</summary>
    public string? ChoiceFile { get; init; }

    /// <summary>Remembers the window's size and place from start to start. A size that was asked for is neither looked up nor kept.</summary>
    public string? PlaceFile { get; init; }

    /// <summary>See <see cref="Display.RepaintsAll"/>.</summary>
    public bool RepaintsAll { get; init; }

    /// <summary>
    /// Paints the whole window, in pixels, once for each of its sizes and after <see cref="GameWindow.RepaintSurroundings"/>;
    /// the screen covers the part that is told second.
    /// </summary>
    public Action<Painter, Rect, Rect>? Surroundings { get; init; }
}
