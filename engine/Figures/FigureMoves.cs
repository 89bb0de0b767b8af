using System.Numerics;
using System.Text.Json;

namespace Nightlore.Engine;

/// <summary>Moves that all skeletons share. What a skeleton has no part for is left out.</summary>
public sealed class FigureMoves
{
    /// <summary>Moves all parts together, about the feet. The shadow stays on the ground.</summary>
    public const string Whole = "Figure";

    private readonly Dictionary<string, FigureMove> moves;

    private FigureMoves(Dictionary<string, FigureMove> moves) => this.moves = moves;

    public IReadOnlyCollection<string> Names => moves.Keys;

    public FigureMove? Find(string name) => moves.GetValueOrDefault(name);

    public static FigureMoves Read(ResourceLocation location)
    {
        var file = JsonSerializer.Deserialize<Dictionary<string, Dictionary<string, Dictionary<string, string>>>>(File.ReadAllText(location.File))!;
        try
        {
            return new(file.ToDictionary(static x => x.Key, static x => new FigureMove(x.Key, x.Value.ToDictionary(static y => y.Key, static y => new BoneMove(y.Value)))));
        }
        catch (FormatException e)
        {
            throw new FormatException($"{location.File}: {e.Message}", e);
        }
    }
}

/// <summary>How each part moves, by its name.</summary>
public sealed class FigureMove(string name, Dictionary<string, BoneMove> bones)
{
    public string Name => name;

    /// <summary>In seconds.</summary>
    public float Length { get; } = bones.Values.Max(static x => x.Length);

    public BoneMove? Of(string bone) => bones.GetValueOrDefault(bone);
}

/// <summary>Curves for the turn in degrees, the way in units of the stage, and the size.</summary>
public sealed class BoneMove
{
    private readonly AnimationCurve?[] curves;

    public BoneMove(Dictionary<string, string> texts)
    {
        string[] names = ["Turn", "X", "Y", "Width", "Height"];
        if (texts.Keys.FirstOrDefault(x => !names.Contains(x)) is { } unknown)
            throw new FormatException($"A part has no '{unknown}'{NearMiss.Hint(unknown, names)}");
        curves = [.. names.Select(x => texts.TryGetValue(x, out var text) ? AnimationCurve.Parse(text) : null)];
        Length = curves.Max(static x => x?.Length ?? 0);
    }

    public float Length { get; }

    public BonePose At(float time)
    {
        return new(Value(0, 0), new(Value(1, 0), Value(2, 0)), new(Value(3, 1), Value(4, 1)));

        float Value(int curve, float rest) => curves[curve]?.Evaluate(time) ?? rest;
    }
}

public readonly record struct BonePose(float Turn, Vector2 Way, Vector2 Size)
{
    public static BonePose Rest { get; } = new(0, Vector2.Zero, Vector2.One);

    public static BonePose Mix(in BonePose from, in BonePose to, float part) =>
        new(from.Turn + (to.Turn - from.Turn) * part, Vector2.Lerp(from.Way, to.Way, part), Vector2.Lerp(from.Size, to.Size, part));

    public Matrix3x2 About(Vector2 pivot) =>
        Matrix3x2.CreateTranslation(-pivot) * Matrix3x2.CreateScale(Size) * Matrix3x2.CreateRotation(float.DegreesToRadians(Turn)) * Matrix3x2.CreateTranslation(pivot + Way);
}
