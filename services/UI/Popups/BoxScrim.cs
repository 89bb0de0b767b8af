using Nightlore.Engine;

namespace Nightlore;

/// <summary>The scrim of a box: it dims the window around it.</summary>
public sealed class BoxScrim : Component
{
    private CanvasGroup? group;

    public float Alpha => group?.Alpha ?? 1;

    protected override void OnCreated() => group = GetComponentInParent<CanvasGroup>();

    protected override void OnEnabled() => Host.Part<BoxScrims>().Shown.Add(this);

    protected override void OnDisabled() => Host.Part<BoxScrims>().Shown.Remove(this);
}

/// <summary>The scrims of all open boxes.</summary>
public sealed class BoxScrims
{
    public List<BoxScrim> Shown { get; } = [];
}

/// <summary>
/// On the HUD, which lies directly below the boxes: keeps the window dim for a moment after the last box has closed. If another box follows, the window doesn't
/// light up between the two.
/// </summary>
public sealed class DimBetweenBoxes : Component
{
    private const float HoldSeconds = 0.12f;
    private const float FadeSeconds = 0.12f;

    /// <summary>A box counts once it has come in, not while it still fades.</summary>
    private const float Tolerance = 0.01f;

    [Authored] private CanvasGroup scrim = null!;
    private double lastDim = double.NegativeInfinity;

    protected override void OnLateUpdate()
    {
        var (now, darkness, light) = (Host.Time.UnscaledSeconds, Host.Part<Theme>().ColorOf("scrim").A, 1f);
        foreach (var box in Host.Part<BoxScrims>().Shown)
            light *= 1 - darkness * box.Alpha;
        if (light <= 1 - darkness + Tolerance)
            lastDim = now;
        // What the fading boxes let through and the scrim together let through as much as one whole box did.
        var held = 1 - Math.Clamp((float)(now - lastDim - HoldSeconds) / FadeSeconds, 0, 1);
        scrim.Alpha = (1 - (1 - darkness * held) / light) / darkness;
        scrim.SceneObject.SetActive(scrim.Alpha > 0);
    }
}
