using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Shows an <see cref="Actor"/> in the world. The middle of its lower edge is at the object's place.</summary>
public sealed class LayeredFigure : WorldRenderer, IAnimatable
{
    /// <summary>The actor's address, such as ActorCharWesAcademy. It is loaded with the first copy, not with the template.</summary>
    [Authored] private string? address;
    [Authored] private float pixelsPerUnit = 100;
    private ActorLoading? loading;
    private IDisposable? step;
    private float formerX;

    public Actor? Actor => Pose.Actor;

    public string? Address
    {
        get => address;
        set
        {
            address = value;
            loading?.Load(value);
        }
    }

    /// <summary>Whether the requested actor is still being loaded.</summary>
    public bool IsLoading => loading is { IsLoading: true };

    /// <summary>The actor's parameters, layers, mouth and gaze.</summary>
    public ActorPose Pose => field ??= new(Host.Random);

    /// <summary>The opacity of the whole figure, as one picture.</summary>
    public float Opacity { get; set; } = 1;

    protected internal override Texture? ShownTexture => Actor?.Texture;

    protected internal override Rect Bounds
    {
        get
        {
            if (Actor is not { } shown)
                return default;
            // Moving figures lean out of their picture a little.
            var (area, room) = (shown.Drawn, 0.1f * shown.Size.Y);
            return new((area.X - shown.Size.X / 2 - room) / pixelsPerUnit, (area.Y - room) / pixelsPerUnit, (area.Width + 2 * room) / pixelsPerUnit,
                (area.Height + 2 * room) / pixelsPerUnit);
        }
    }

    public AnimatedValue? FindAnimated(string name) => Pose.Find(name) is { } parameter ? new(() => parameter.Value, x => parameter.Value = x) : null;

    /// <summary>Finds the place of the middle of a part, such as the Face, in the world.</summary>
    public bool TryFindPart(string layer, out Vector3 place)
    {
        var isThere = Pose.TryFindPart(layer, out var middle);
        place = isThere ? Transform.TransformPoint(new((middle.X - Actor!.Size.X / 2) / pixelsPerUnit, middle.Y / pixelsPerUnit, 0)) : default;
        return isThere;
    }

    protected override void OnCreated()
    {
        loading = new(this, Pose);
        loading.Load(address);
    }

    protected override void OnDestroyed() => loading?.Release();

    protected override void OnEnabled()
    {
        base.OnEnabled();
        formerX = Transform.Position.X;
        step = Host.On(FrameStep.Figures, Follow);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        step?.Dispose();
    }

    protected internal override void Draw(Painter painter)
    {
        if (Actor is not { } shown)
            return;
        painter.Save();
        painter.Scale(new(1 / pixelsPerUnit, 1 / pixelsPerUnit));
        painter.Translate(new(-shown.Size.X / 2, 0));
        Pose.Draw(painter, Color with { A = Color.A * Opacity });
        painter.Restore();
    }

    private void Follow()
    {
        var (x, scale) = (Transform.Position.X, Transform.LossyScale.X);
        var way = scale != 0 ? (x - formerX) * pixelsPerUnit / scale : 0;
        formerX = x;
        Pose.Update(Host.Time.Delta, way);
    }
}
