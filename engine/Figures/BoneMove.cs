namespace Nightlore.Engine;

/// <summary>The curves of one part: its turn in degrees, its way in units of the stage, and its size.</summary>
public sealed class BoneMove
{
    internal static readonly string[] Properties = ["Turn", "X", "Y", "Width", "Height"];

    private readonly AnimationCurve?[] curves;

    internal BoneMove(AnimationCurve?[] curves)
    {
        this.curves = curves;
        Length = curves.Max(static x => x?.Length ?? 0);
    }

    internal BoneMove(Dictionary<string, string> texts, BoneMove? poses) : this(
        [.. Properties.Select((x, i) => texts.TryGetValue(x, out var text) ? AnimationCurve.Parse(text) : poses?.curves[i])])
    {
        if (texts.Keys.FirstOrDefault(static x => !Properties.Contains(x)) is { } unknown)
            throw new FormatException($"A part has no '{unknown}'{NearMiss.Hint(unknown, Properties)}");
    }

    public float Length { get; }

    /// <summary>Returns the value that a property has at rest.</summary>
    internal static float RestOf(int property) => property < 3 ? 0 : 1;

    public BonePose At(float time)
    {
        return new(Value(0), new(Value(1), Value(2)), new(Value(3), Value(4)));

        float Value(int property) => curves[property]?.Evaluate(time) ?? RestOf(property);
    }

    internal BoneMove Change(float pace, float strength) => new([.. curves.Select((curve, i) => curve is null ? null
        : new AnimationCurve([.. curve.Keys.Select(x => new CurveKey(x.Time / pace, RestOf(i) + (x.Value - RestOf(i)) * strength, x.Ease))]))]);
}
