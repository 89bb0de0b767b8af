using System.Numerics;
using System.Text.Json;

namespace Nightlore.Engine;

/// <summary>A person in layers: one texture, and where its pieces lie on a stage. Of the layers that share a name, a choice is shown.</summary>
public sealed class Actor : IDisposable
{
    private readonly HashSet<(string Layer, string? Choice)> choices;

    private Actor(Texture texture, Vector2 size, Vector2 neck, ActorLayer[] layers)
    {
        Texture = texture;
        Size = size;
        Neck = neck;
        Layers = layers;
        choices = [.. layers.Select(x => (x.Name, x.Choice))];
    }

    public Texture Texture { get; }
    public Vector2 Size { get; }

    /// <summary>What the head turns about; from the lower left corner of the stage, like all places.</summary>
    public Vector2 Neck { get; }

    /// <summary>Back to front.</summary>
    public IReadOnlyList<ActorLayer> Layers { get; }

    public bool Has(string layer, string choice) => choices.Contains((layer, choice));

    /// <summary>Reads NAME.json and the picture beside it.</summary>
    public static Actor Read(ResourceLocation location)
    {
        var file = JsonSerializer.Deserialize<ActorFile>(File.ReadAllText(location.File)) ?? throw new InvalidDataException($"{location.File} is empty.");
        if (file.Layers is not { Length: > 0 } || file.Size is not { Length: 2 } || file.Neck is not { Length: 2 })
            throw new InvalidDataException($"{location.File} tells of no layers, no size or no neck.");
        var texture = Texture.Decode(File.ReadAllBytes(Path.ChangeExtension(location.File, ".png")));
        var layers = new ActorLayer[file.Layers.Length];
        for (var i = 0; i < layers.Length; i++)
        {
            var (name, choice, from, to) = file.Layers[i];
            layers[i] = new(name, choice,
                new Rect(from[0], texture.Height - from[1] - from[3], from[2], from[3]),
                new Rect(to[0], file.Size[1] - to[1] - from[3], from[2], from[3]));
        }
        return new(texture, new(file.Size[0], file.Size[1]), new(file.Neck[0], file.Size[1] - file.Neck[1]), layers);
    }

    public void Dispose() => Texture.Dispose();

    private sealed record ActorFile(float[] Size, float[] Neck, LayerFile[] Layers);

    private sealed record LayerFile(string Name, string? Choice, float[] From, float[] To);
}

/// <param name="Part">Of the texture.</param>
/// <param name="Place">On the stage.</param>
public sealed record ActorLayer(string Name, string? Choice, Rect Part, Rect Place);
