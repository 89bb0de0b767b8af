using System.Numerics;

namespace Nightlore.Engine;

/// <summary>All current touches, the oldest first.</summary>
internal sealed class Touches
{
    private readonly List<Touch> active = [];

    public IReadOnlyList<Touch> Active => active;

    public void StartFrame()
    {
        for (var i = active.Count - 1; i >= 0; i--)
        {
            if (active[i].HasEnded)
                active.RemoveAt(i);
            else
                (active[i].IsNew, active[i].Delta) = (false, Vector2.Zero);
        }
    }

    public void Press(PointerEvent pointer, RaycastHit? hit)
    {
        var former = active.Find(x => x.Pointer == pointer.Pointer);
        if (former is not null)
            active.Remove(former);
        var isOnWorld = hit is not { Camera: null };
        active.Add(new(pointer.Pointer)
        {
            Position = pointer.Position,
            Delta = isOnWorld && former is { IsOnWorld: true } ? former.Delta : Vector2.Zero,
            Camera = hit?.Camera,
            IsOnWorld = isOnWorld,
        });
    }

    public void Move(PointerEvent pointer)
    {
        if (Find(pointer) is not { } touch || pointer.Position == touch.Position)
            return;
        touch.Delta += pointer.Position - touch.Position;
        touch.Position = pointer.Position;
    }

    public void Release(PointerEvent pointer)
    {
        Move(pointer);
        if (Find(pointer) is { } touch)
            touch.HasEnded = true;
    }

    private Touch? Find(PointerEvent pointer)
    {
        foreach (var touch in active)
        {
            if (touch.Pointer == pointer.Pointer && !touch.HasEnded)
                return touch;
        }
        return null;
    }
}
