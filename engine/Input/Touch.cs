using System.Numerics;

namespace Nightlore.Engine;

/// <summary>A finger on the screen, or the mouse while its button is down, as it is in this frame.</summary>
public sealed class Touch(int pointer)
{
    public int Pointer => pointer;

    /// <summary>Whether it began in this frame. On a slow machine it may have moved and ended in the same one.</summary>
    public bool IsNew { get; internal set; } = true;

    /// <summary>Whether it was let go in this frame. It is gone in the next one.</summary>
    public bool HasEnded { get; internal set; }
    public Vector2 Position { get; internal set; }

    /// <summary>The movement in this frame, with that of a former touch of the same finger within it.</summary>
    public Vector2 Delta { get; internal set; }

    /// <summary>The camera that shows what was pressed. Without one, it was something of an overlay, or nothing.</summary>
    public Camera? Camera { get; internal set; }

    /// <summary>Whether the touch began outside of all overlays.</summary>
    public bool IsOnWorld { get; internal set; }
}
