using System.Numerics;

namespace Nightlore.Engine;

/// <summary>A streak of light that the object leaves behind in the world, and that fades.</summary>
public sealed class TrailRenderer : WorldRenderer
{
    /// <summary>Seconds until a part of the streak has faded.</summary>
    [Authored] private float time = 0.6f;
    [Authored] private float width = 0.2f;
    [Authored] private float endWidth;

    /// <summary>From the head to the tail.</summary>
    [Authored] private Gradient? colors;
    [Authored] private float minDistance = 0.05f;

    /// <summary>Destroys the object when its streak has faded.</summary>
    [Authored] private bool autodestruct;
    [Authored] private Blend blend;

    private readonly List<(Vector2 Place, double Time)> places = [];
    private readonly Mesh mesh = new();

    public float Time { get => time; set => time = value; }

    protected internal override Rect Bounds => mesh.Triangles.Count == 0 ? default : mesh.Bounds;

    /// <summary>The streak begins anew where the object is now.</summary>
    public void Clear()
    {
        places.Clear();
        mesh.Clear();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        Clear();
    }

    protected override void OnLateUpdate()
    {
        var now = Host.Time.Seconds;
        var at = new Vector2(Transform.Position.X, Transform.Position.Y);
        var hadSome = places.Count > 1;
        places.RemoveAll(x => now - x.Time > time);
        if (places.Count == 0 || Vector2.Distance(places[^1].Place, at) >= minDistance)
            places.Add((at, now));
        if (autodestruct && hadSome && places.Count <= 1)
            SceneObject.Destroy();
        Build(now, at);
    }

    protected internal override void Draw(Painter painter)
    {
        if (mesh.Triangles.Count == 0)
            return;
        painter.Blend = blend;
        painter.DrawMesh(mesh);
        painter.Blend = Blend.Normal;
    }

    private void Build(double now, Vector2 head)
    {
        mesh.Clear();
        if (places.Count < 2)
            return;
        var toLocal = Transform.WorldToLocal;
        for (var i = places.Count - 1; i >= 0; i--)
        {
            var place = i == places.Count - 1 ? head : places[i].Place;
            var (before, after) = (places[Math.Max(0, i - 1)].Place, i >= places.Count - 2 ? head : places[i + 1].Place);
            var along = after - before;
            var side = along == Vector2.Zero ? Vector2.Zero : Vector2.Normalize(new(-along.Y, along.X));
            var age = (float)Math.Clamp((now - places[i].Time) / time, 0, 1);
            AddRow(place, side * float.Lerp(width, endWidth, age) / 2, (colors?.ColorAt(age) ?? Color.White with { A = 1 - age }) * Color, toLocal);
        }
    }

    /// <summary>Light in the middle that ends softly on both sides.</summary>
    private void AddRow(Vector2 place, Vector2 side, Color color, in Matrix4x4 toLocal)
    {
        var none = color with { A = 0 };
        var first = mesh.AddVertex(ToLocal(place - side, toLocal), default, none);
        mesh.AddVertex(ToLocal(place, toLocal), default, color);
        mesh.AddVertex(ToLocal(place + side, toLocal), default, none);
        if (first == 0)
            return;
        for (var i = first - 3; i < first - 1; i++)
        {
            mesh.AddTriangle(i, i + 1, i + 3);
            mesh.AddTriangle(i + 1, i + 4, i + 3);
        }
    }

    private static Vector2 ToLocal(Vector2 world, in Matrix4x4 toLocal)
    {
        var local = Vector3.Transform(new(world, 0), toLocal);
        return new(local.X, local.Y);
    }
}
