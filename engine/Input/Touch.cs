using System.Numerics;

namespace Nightlore.Engine;

public enum TouchPhase
{
    Began,
    Moved,
    Resting,

    /// <summary>Let go in this frame; gone in the next one.</summary>
    Ended,
}

/// <summary>A finger on the screen, or the mouse while its button is down, as it is in this frame.</summary>
public sealed class Touch(int pointer)
{
    public int Pointer => pointer;
    public TouchPhase Phase { get; internal set; }
    public Vector2 Position { get; internal set; }

    /// <summary>The movement in this frame.</summary>
    public Vector2 Delta { get; internal set; }

    /// <summary>The camera that shows what was pressed. Without one, it was something of an overlay, or nothing.</summary>
    public Camera? Camera { get; internal set; }

    /// <summary>Whether the touch began outside of all overlays.</summary>
    public bool IsOnWorld { get; internal set; }
}

/// <summary>All current touches, the oldest first.</summary>
internal sealed class Touches
{
    private readonly List<Touch> active = [];

    public IReadOnlyList<Touch> Active => active;

    public void StartFrame()
    {
        for (var i = active.Count - 1; i >= 0; i--)
        {
            if (active[i].Phase == TouchPhase.Ended)
                active.RemoveAt(i);
            else
                (active[i].Phase, active[i].Delta) = (TouchPhase.Resting, Vector2.Zero);
        }
    }

    public void Press(PointerEvent pointer, RaycastHit? hit)
    {
        active.RemoveAll(x => x.Pointer == pointer.Pointer);
        active.Add(new(pointer.Pointer) { Position = pointer.Position, Camera = hit?.Camera, IsOnWorld = hit is not { Camera: null } });
    }

    public void Move(PointerEvent pointer)
    {
        if (Find(pointer) is not { } touch || pointer.Position == touch.Position)
            return;
        touch.Delta += pointer.Position - touch.Position;
        touch.Position = pointer.Position;
        if (touch.Phase == TouchPhase.Resting)
            touch.Phase = TouchPhase.Moved;
    }

    public void Release(PointerEvent pointer)
    {
        Move(pointer);
        if (Find(pointer) is { } touch)
            touch.Phase = TouchPhase.Ended;
    }

    private Touch? Find(PointerEvent pointer)
    {
        foreach (var touch in active)
        {
            if (touch.Pointer == pointer.Pointer && touch.Phase != TouchPhase.Ended)
                return touch;
        }
        return null;
    }
}
