using System.Numerics;

namespace Nightlore.Engine;

public enum ClearKind
{
    Nothing,
    Colour,
}

public enum CameraKind
{
    Base,

    /// <summary>Draws over a base camera, in the order of that camera's stack.</summary>
    Overlay,
}

/// <summary>Draws the objects on the layers of its mask, to the screen or into a texture. Looks along +z.</summary>
public sealed class Camera : Component
{
    [Authored] private bool orthographic = true;
    [Authored] private float size = 1170;
    [Authored] private float fieldOfView = 60;
    [Authored] private float near = 0.3f;
    [Authored] private float far = 10_000;
    [Authored] private Rect viewport = new(0, 0, 1, 1);
    [Authored] private int cullingMask = Layers.Ordinary;
    [Authored] private ClearKind clear = ClearKind.Colour;
    [Authored] private Color background = Color.Clear;
    [Authored] private float depth;
    [Authored] private CameraKind kind;
    [Authored] private List<Camera> stack = [];
    private RenderTexture? target;
    private float? ownAspect;

    public bool Orthographic { get => orthographic; set => orthographic = value; }

    /// <summary>Half the height that an orthographic camera sees.</summary>
    public float OrthographicSize { get => size; set => size = value; }

    /// <summary>The vertical angle in degrees; with <see cref="UsesPhysicalLens"/>, that of the lens.</summary>
    public float FieldOfView { get => UsesPhysicalLens ? Lens.FieldOfView : fieldOfView; set => fieldOfView = value; }

    public bool UsesPhysicalLens { get; set; }
    public PhysicalLens Lens { get; set; } = PhysicalLens.Usual;
    public float NearClipPlane { get => near; set => near = value; }
    public float FarClipPlane { get => far; set => far = value; }

    /// <summary>The part of the target that is drawn to, in fractions of its size. What is outside of 0 to 1 is cut off.</summary>
    public Rect Viewport { get => viewport; set => viewport = value; }

    /// <summary>The object layers that the camera draws, one bit for each.</summary>
    public int CullingMask { get => cullingMask; set => cullingMask = value; }
    public ClearKind Clear { get => clear; set => clear = value; }
    public Color BackgroundColor { get => background; set => background = value; }

    /// <summary>Cameras with a lower depth draw first.</summary>
    public float Depth { get => depth; set => depth = value; }
    public CameraKind Kind { get => kind; set => kind = value; }

    /// <summary>Overlay cameras that draw after this one into the same target.</summary>
    public List<Camera> Stack => stack;

    public RenderTexture? TargetTexture { get => target; set => target = value; }

    /// <summary>The size of the screen in the engine's units, or that of the target texture in its own.</summary>
    public Vector2 TargetSize => target is { } texture ? texture.Size : Host.Part<GameScreen>().Size;

    /// <summary>Size of the drawn part in the target's units.</summary>
    public Vector2 PixelSize => TargetSize * viewport.Size;

    public float Aspect
    {
        get => ownAspect ?? PixelSize.X / PixelSize.Y;
        set => ownAspect = value;
    }

    public void ResetAspect() => ownAspect = null;

    /// <summary>Converts places in the world to the target's units. Divide x and y of the result by w.</summary>
    public Matrix4x4 WorldToTarget
    {
        get
        {
            var place = Matrix4x4.CreateFromQuaternion(Transform.Rotation);
            place.Translation = Transform.Position;
            Matrix4x4.Invert(place, out var view);

            var pixels = PixelSize;
            var origin = viewport.Min * TargetSize;
            var stretch = pixels.X / pixels.Y / Aspect;
            var middle = origin + pixels / 2;
            if (orthographic)
            {
                var scale = pixels.Y / (2 * size);
                return view * new Matrix4x4(scale * stretch, 0, 0, 0, 0, scale, 0, 0, 0, 0, 1, 0, middle.X, middle.Y, 0, 1);
            }
            var focus = pixels.Y / 2 / MathF.Tan(FieldOfView * MathF.PI / 360);
            return view * new Matrix4x4(focus * stretch, 0, 0, 0, 0, focus, 0, 0, middle.X, middle.Y, 1, 1, 0, 0, 0, 0);
        }
    }

    /// <summary>Returns the height of the view at a distance, in world units.</summary>
    public float HeightAt(float distance) => orthographic ? 2 * size : 2 * distance * MathF.Tan(FieldOfView * MathF.PI / 360);

    public float DistanceTo(Vector3 world) => Vector3.Dot(world - Transform.Position, Transform.Forward);

    public Vector2 WorldToScreenPoint(Vector3 world)
    {
        var point = Vector4.Transform(new Vector4(world, 1), WorldToTarget);
        return new Vector2(point.X, point.Y) / (point.W == 0 ? 1 : point.W);
    }

    public Vector3 ScreenToWorldPoint(Vector2 screen, float distance)
    {
        var part = (screen - viewport.Min * TargetSize) / PixelSize - new Vector2(0.5f);
        return ViewportOffset(part, distance);
    }

    /// <summary>Converts a point of the view to the world: 0,0 is its lower left and 1,1 its upper right; z is the distance from the camera.</summary>
    public Vector3 ViewportToWorldPoint(Vector3 point) => ViewportOffset(new Vector2(point.X, point.Y) - new Vector2(0.5f), point.Z);

    public (Vector3 Origin, Vector3 Direction) ScreenPointToRay(Vector2 screen)
    {
        if (orthographic)
            return (ScreenToWorldPoint(screen, 0), Transform.Forward);
        var through = ScreenToWorldPoint(screen, 1);
        return (Transform.Position, Vector3.Normalize(through - Transform.Position));
    }

    /// <summary>Fills in the corners of the view at a distance, in the camera's space: lower left, upper left, upper right, lower right.</summary>
    public void GetFrustumCorners(float distance, Span<Vector3> corners)
    {
        var height = HeightAt(distance) / 2;
        var width = height * Aspect;
        corners[0] = new(-width, -height, distance);
        corners[1] = new(-width, height, distance);
        corners[2] = new(width, height, distance);
        corners[3] = new(width, -height, distance);
    }

    public void CopyFrom(Camera other)
    {
        (orthographic, size, fieldOfView, near, far) = (other.orthographic, other.size, other.fieldOfView, other.near, other.far);
        (viewport, cullingMask, clear, background, depth) = (other.viewport, other.cullingMask, other.clear, other.background, other.depth);
        (kind, target, ownAspect, UsesPhysicalLens, Lens) = (other.kind, other.target, other.ownAspect, other.UsesPhysicalLens, other.Lens);
    }

    /// <summary>Draws what this camera sees into its texture, once and without waiting for the next frame.</summary>
    public void RenderNow() => Host.Part<SceneRenderer>().RenderNow(this);

    protected override void OnEnabled() => Host.Part<SceneRenderer>().Add(this);

    protected override void OnDisabled() => Host.Part<SceneRenderer>().Remove(this);

    private Vector3 ViewportOffset(Vector2 fromMiddle, float distance)
    {
        var height = HeightAt(distance);
        return Transform.Position + Transform.Forward * distance + Transform.Right * (fromMiddle.X * height * Aspect) + Transform.Up * (fromMiddle.Y * height);
    }
}
