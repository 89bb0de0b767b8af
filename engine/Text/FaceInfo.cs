namespace Nightlore.Engine;

/// <summary>Measurements of a font face at its <see cref="PointSize"/>, counted upwards from the baseline.</summary>
public record struct FaceInfo
{
    public float PointSize { get; set; }

    /// <summary>Multiplies the size of everything drawn with the face, so that different faces look equally large side by side.</summary>
    public float Scale { get; set; }

    public float LineHeight { get; set; }
    public float AscentLine { get; set; }
    public float CapLine { get; set; }
    public float MeanLine { get; set; }
    public float Baseline { get; set; }
    public float DescentLine { get; set; }
    public float UnderlineOffset { get; set; }
    public float UnderlineThickness { get; set; }
    public float StrikethroughOffset { get; set; }
    public float StrikethroughThickness { get; set; }
    public float SuperscriptOffset { get; set; }
    public float SuperscriptSize { get; set; }
    public float SubscriptOffset { get; set; }
    public float SubscriptSize { get; set; }
    public float TabWidth { get; set; }
}
