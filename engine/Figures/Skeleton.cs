using System.Numerics;
using System.Text.Json;

namespace Nightlore.Engine;

/// <summary>A figure of parts that are attached to each other: one texture, and where its parts are on a stage and around which points they turn.</summary>
public sealed class Skeleton : IDisposable
{
    private readonly HashSet<(int Bone, string? Skin)> skins;

    private Skeleton(string name, Texture texture, Vector2 size, Vector2 feet, Bone[] bones, SkeletonPart[] parts)
    {
        (Name, Texture, Size, Feet, Bones, Parts) = (name, texture, size, feet, bones, parts);
        skins = [.. parts.Select(static x => (x.Bone, x.Skin))];
        Skins = [.. parts.Select(static x => x.Skin).OfType<string>().Distinct()];
    }

    public string Name { get; }
    public Texture Texture { get; }
    public Vector2 Size { get; }

    /// <summary>The point on which it stands, measured from the lower left corner of the stage, like all places.</summary>
    public Vector2 Feet { get; }

    /// <summary>The key of its own versions of moves, used if its player has no key.</summary>
    public string Way { get; private init; } = "";

    /// <summary>The bones, each after the one to which it is attached.</summary>
    public IReadOnlyList<Bone> Bones { get; }

    /// <summary>Back to front.</summary>
    public IReadOnlyList<SkeletonPart> Parts { get; }

    /// <summary>The names of the looks that some parts have.</summary>
    public IReadOnlyList<string> Skins { get; }

    /// <summary>Whether a part is shown in this look. A bone that has no part for the look shows its first one.</summary>
    public bool IsShown(SkeletonPart part, string skin) => part.Skin is null || part.Skin == skin || (part.IsFirst && !skins.Contains((part.Bone, skin)));

    /// <summary>Reads NAME.json and the picture beside it.</summary>
    /// <param name="usualScale">The screen's pixels per pixel of the picture.</param>
    public static Skeleton Read(ResourceLocation location, float usualScale = 1)
    {
        var file = JsonSerializer.Deserialize<SkeletonFile>(File.ReadAllText(location.File));
        if (file is not { Parts.Length: > 0, Size.Length: 2, Feet.Length: 2 })
            throw new InvalidDataException($"{location.File} tells of no parts, no size or no feet.");

        var bones = Sort(file.Parts.DistinctBy(static x => x.Name).ToList(), file.Size[1], location.File);
        var texture = Texture.Read(Path.ChangeExtension(location.File, ".png"), usualScale);
        var scale = file.Scale > 0 ? file.Scale : 1;
        var parts = new SkeletonPart[file.Parts.Length];
        for (var i = 0; i < parts.Length; i++)
        {
            var part = file.Parts[i];
            parts[i] = new(
                Array.FindIndex(bones, x => x.Name == part.Name), part.Choice, Array.FindIndex(file.Parts, x => x.Name == part.Name) == i,
                new Rect(part.From[0], texture.Height - part.From[1] - part.From[3], part.From[2], part.From[3]),
                new Rect(part.To[0] / scale, file.Size[1] - (part.To[1] + part.From[3]) / scale, part.From[2] / scale, part.From[3] / scale));
        }
        return new(Path.GetFileNameWithoutExtension(location.File), texture, new(file.Size[0], file.Size[1]), new(file.Feet[0], file.Size[1] - file.Feet[1]),
            bones, parts)
        { Way = file.Way ?? "" };
    }

    public void Dispose() => Texture.Dispose();

    private static Bone[] Sort(List<PartFile> waiting, float height, string file)
    {
        var bones = new List<Bone>();
        while (waiting.Count > 0)
        {
            var next = waiting.Find(x => x.Parent is null || bones.Exists(y => y.Name == x.Parent))
                ?? throw new InvalidDataException($"{file}: {waiting[0].Name} hangs on {waiting[0].Parent}, which isn't there or hangs on it.");
            waiting.Remove(next);
            bones.Add(new(next.Name, bones.FindIndex(x => x.Name == next.Parent), new(next.Pivot[0], height - next.Pivot[1])));
        }
        return [.. bones];
    }

    /// <param name="Scale">The picture's pixels per unit of the stage; 1 if left out.</param>
    private sealed record SkeletonFile(float[] Size, float[] Feet, PartFile[] Parts, float Scale = 1, string? Way = null);

    private sealed record PartFile(string Name, string? Choice, string? Parent, float[] Pivot, float[] From, float[] To);
}

/// <param name="Parent">The index of the bone to which it is attached; -1 for none.</param>
/// <param name="Pivot">The point around which it turns, on the stage.</param>
public sealed record Bone(string Name, int Parent, Vector2 Pivot);

/// <param name="Skin">The look to which it belongs; null if it is shown in all.</param>
/// <param name="IsFirst">The bone's first part.</param>
/// <param name="Area">Of the texture.</param>
/// <param name="Place">On the stage.</param>
public sealed record SkeletonPart(int Bone, string? Skin, bool IsFirst, Rect Area, Rect Place);
