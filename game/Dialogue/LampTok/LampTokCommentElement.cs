/*
 * Holds one comment of the app for short films and moves it step by step. LampTokFragment calls
 * Begin for a new or reused row, then Step with the height of the newer rows as target, and pools
 * the row once IsGone is true.
 */
using System.Numerics;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A comment, which fades after some seconds.</summary>
public sealed class LampTokCommentElement : Component
{
    [Authored] private LocalizeTextEvent CommentLabel = null!;
    [Authored] private Graphic? Icon;
    [Authored] private CanvasGroup CanvasGroup = null!;
    private float velocity;

    [field: Authored] public float TimeToLive { get; private set; } = 5;
    public float Height => SceneObject.Rect.Rect.Height;
    public float Alpha => CanvasGroup.Alpha;
    /// <summary>
    /// Alpha alone isn't enough: a row that has just begun is at 0 too.
    /// </summary>
    public bool IsGone => TimeToLive <= 0 && CanvasGroup.Alpha <= 0;

    public float Inset
    {
        get => SceneObject.Rect.AnchoredPosition.Y;
        set => SceneObject.Rect.AnchoredPosition = new Vector2(SceneObject.Rect.AnchoredPosition.X, value);
    }

    /// <summary>
    /// Rows are reused, so whatever the last comment left must be reset here.
    /// </summary>
    internal void Begin(string text, Color icon, float seconds)
    {
        CommentLabel.SetArg("variable", text);
        if (Icon is { } shown)
            shown.Color = icon;
        (TimeToLive, velocity, CanvasGroup.Alpha) = (seconds, 0, 0);
        Inset = -Height;
    }

    internal void Step(float target, float seconds, float fade, float halflife)
    {
        // At the fragment's 4 per second, a full fade takes 0.25 s.
        CanvasGroup.Alpha = Math.Clamp(CanvasGroup.Alpha + (TimeToLive > 0 ? fade : -fade), 0, 1);
        if (TimeToLive > 0)
            TimeToLive -= seconds;
        var inset = Inset;
        Maths.Damping.SmoothSpring(ref inset, ref velocity, target, halflife, seconds);
        Inset = inset;
    }
}
