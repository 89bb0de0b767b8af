using System.Numerics;

namespace Nightlore.Engine;

public enum ScreenMatch
{
    MatchWidthOrHeight = 0,
    Expand = 1,
    Shrink = 2,
}

/// <summary>Scales a root canvas so that its layout can be made for a reference size.</summary>
[Requires(typeof(Canvas))]
public sealed class CanvasScaler : Component
{
    [Authored] private Vector2 reference = new(1080, 2340);
    [Authored] private ScreenMatch mode;
    [Authored] private float match;

    /// <summary>0 fits the reference width to the screen, 1 the reference height.</summary>
    public float MatchWidthOrHeight { get => match; set { match = value; Refit(); } }

    public float FactorFor(Vector2 size) => Factor(size, reference, mode, match);

    public static float Factor(Vector2 size, Vector2 reference, ScreenMatch mode, float match)
    {
        var (x, y) = (size.X / reference.X, size.Y / reference.Y);
        return mode switch
        {
            ScreenMatch.MatchWidthOrHeight => MathF.Pow(2, MathF.Log2(x) + Math.Clamp(match, 0, 1) * (MathF.Log2(y) - MathF.Log2(x))),
            ScreenMatch.Expand => Math.Max(x, y),
            ScreenMatch.Shrink => Math.Min(x, y),
            _ => 1,
        };
    }

    protected override void OnEnabled() => Refit();

    protected override void OnDisabled() => Refit();

    private void Refit() => GetComponent<Canvas>()?.FitToDisplay();
}
