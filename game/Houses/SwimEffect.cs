using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Makes a picture swim: a wave runs through it from the head, at its left, to the tail.</summary>
public sealed class SwimEffect : MeshEffect
{
    private const int Parts = 10;

    /// <summary>How far the tail swings, as a share of the length.</summary>
    [Authored] private float swing = 0.07f;

    /// <summary>Strokes of the tail in a second.</summary>
    [Authored] private float strokes = 1.6f;
    private float phase;

    protected override void OnCreated() => phase = Host.Random.NextSingle();

    protected override void ModifyMesh(Mesh mesh)
    {
        var (min, max) = (mesh.Positions[0], mesh.Positions[2]);
        var (from, to) = (mesh.TextureCoordinates[0], mesh.TextureCoordinates[2]);
        var colour = mesh.Colors[0];
        mesh.Clear();
        for (var i = 0; i <= Parts; i++)
        {
            var at = (float)i / Parts;
            var beat = MathF.Sin(((float)(Host.Time.Seconds * strokes % 1) + phase - at * 0.7f) * MathF.Tau)
                * swing * (max.X - min.X) * (0.15f + 0.85f * at * at);
            var (x, place) = (float.Lerp(min.X, max.X, at), float.Lerp(from.X, to.X, at));
            mesh.AddVertex(new(x, min.Y + beat), new(place, from.Y), colour);
            mesh.AddVertex(new(x, max.Y + beat), new(place, to.Y), colour);
            if (i == 0)
                continue;
            mesh.AddTriangle(2 * i - 2, 2 * i - 1, 2 * i + 1);
            mesh.AddTriangle(2 * i - 2, 2 * i + 1, 2 * i);
        }
    }
}
