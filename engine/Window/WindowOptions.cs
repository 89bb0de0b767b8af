namespace Nightlore.Engine;

/// <summary>What the frames are painted with.</summary>
public enum RenderBackend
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

    /// <summary>Runs without a display; the game can only be seen in screenshots.</summary>
    public bool Offscreen { get; init; }

    public RenderBackend Painting { get; init; }

    /// <summary>The file that stores which way of painting is faster without a graphics card. If it is null, this isn't measured and OpenGL is used.</summary>
    public string? ChoiceFile { get; init; }

    /// <summary>The file that stores the window's size and place for the next start. It isn't used if <see cref="Size"/> is set.</summary>
    public string? PlaceFile { get; init; }

    /// <summary>See <see cref="Display.RepaintsAll"/>.</summary>
    public bool RepaintsAll { get; init; }

    /// <summary>
    /// Paints what is beside the screen, on the whole window; the second rect is the part that the screen covers. It is called once for each size of the window
    /// and after <see cref="GameWindow.RepaintSurroundings"/>, and in every frame in which <see cref="GameScreen.SidesShineThrough"/>.
    /// </summary>
    public Action<Painter, Rect, Rect>? Surroundings { get; init; }
}
