using System.Numerics;
using System.Text.Json;

namespace Nightlore.Engine;

/// <summary>
/// A character drawn in layers: one texture, and the places of its pieces on a stage. Of layers that share a name, the pose chooses which is shown.
/// </summary>
public sealed class Actor : IDisposable
{
    private Actor(Texture texture, ActorFile file, ActorLayer[] layers)
    {
        Texture = texture;
        Size = new(file.Size[0], file.Size[1]);
        Neck = new(file.Neck[0], Size.Y - file.Neck[1]);
        Face = new(file.Face[0], Size.Y - file.Face[1]);
        FaceScale = file.Face[2];
        Turn = file.Turn;
        Manner = ActorManner.Of(file.Manner);
        Layers = layers;
        var (left, foot) = (layers.Min(x => x.Place.X), layers.Min(x => x.Place.Y));
        Drawn = new(left, foot, layers.Max(x => x.Place.XMax) - left, Size.Y - foot);
    }

    public Texture Texture { get; }
    public Vector2 Size { get; }

    /// <summary>The area of everything that is drawn. It reaches beyond the stage, below and beside it.</summary>
    public Rect Drawn { get; }

    /// <summary>The point around which the head turns, measured from the lower left corner of the stage, like all places.</summary>
    public Vector2 Neck { get; }

    /// <summary>The middle between the eyes.</summary>
    public Vector2 Face { get; }

    /// <summary>Units of the stage per unit of the head. Half of the head is 135 of its units wide.</summary>
    public float FaceScale { get; }

    /// <summary>How far the head is turned in the drawing; positive to the right of the picture.</summary>
    public float Turn { get; }

    public ActorManner Manner { get; }

    /// <summary>Back to front.</summary>
    public IReadOnlyList<ActorLayer> Layers { get; }

    /// <summary>Reads NAME.json and the picture beside it.</summary>
    /// <param name="usualScale">The screen's pixels per pixel of the picture.</param>
    public static Actor Read(ResourceLocation location, float usualScale = 1)
    {
        var file = JsonSerializer.Deserialize<ActorFile>(File.ReadAllText(location.File)) ?? throw new InvalidDataException($"{location.File} is empty.");
        if (file is not { Layers.Length: > 0, Size.Length: 2, Neck.Length: 2, Face.Length: 3 })
            throw new InvalidDataException($"{location.File} tells of no layers, no size, no neck or no face.");
        var texture = Texture.Read(Path.ChangeExtension(location.File, ".png"), usualScale);
        var layers = new ActorLayer[file.Layers.Length];
        for (var i = 0; i < layers.Length; i++)
        {
            var (name, choice, pivot, inside, from, to) = file.Layers[i];
            layers[i] = new(name, choice,
                new Rect(from[0], texture.Height - from[1] - from[3], from[2], from[3]),
                new Rect(to[0], file.Size[1] - to[1] - from[3], from[2], from[3]),
                pivot is null ? Vector2.Zero : new(pivot[0], file.Size[1] - pivot[1]), inside);
        }
        return new(texture, file, layers);
    }

    public void Dispose() => Texture.Dispose();

    private sealed record ActorFile(float[] Size, float[] Neck, float[] Face, float Turn, string Manner, LayerFile[] Layers);

    private sealed record LayerFile(string Name, string? Choice, float[]? Pivot, bool Inside, float[] From, float[] To);
}

/// <param name="Part">Of the texture.</param>
/// <param name="Place">On the stage.</param>
/// <param name="Pivot">The point around which an arm turns; zero for one that doesn't move, such as with a hand in a pocket.</param>
/// <param name="IsInside">Whether it can only be seen on the layer before it, as an iris on the white of the eye.</param>
public sealed record ActorLayer(string Name, string? Choice, Rect Part, Rect Place, Vector2 Pivot, bool IsInside);
