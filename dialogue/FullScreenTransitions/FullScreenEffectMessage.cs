using Nightlore.Engine;

namespace Nightlore;

/// <summary>Covers the whole screen, or uncovers it. Always sent as this type; who receives it looks for the kind.</summary>
public class FullScreenEffectMessage(bool show)
{
    public bool Show { get; set; } = show;
}

public sealed class FullScreenFadeMessage(bool show = true) : FullScreenEffectMessage(show)
{
    /// <summary>In seconds, as is the delay.</summary>
    public float Duration { get; set; }

    /// <summary>Without one the cover keeps its colour.</summary>
    public Color? Color { get; set; }
    public float Delay { get; set; }
    public Maths.Easing.EasingFunction? Easing { get; set; }
    public CancellationToken DestroyedToken { get; set; }
}
