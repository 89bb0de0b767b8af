using CommunityToolkit.Mvvm.Messaging.Messages;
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

/// <summary>Covers the screen, waits, and uncovers it; without <see cref="FullScreenEffectMessage.Show"/> the other way round.</summary>
public sealed class FullScreenFadeInOutMessage(bool show = true) : FullScreenEffectMessage(show)
{
    public float FadeInDuration { get; set; }
    public float FadeOutDuration { get; set; }
    public float WaitDuration { get; set; }
    public Color? Color { get; set; }

    /// <summary>Before each of the two.</summary>
    public float Delay { get; set; }
    public Maths.Easing.EasingFunction? Easing { get; set; }
    public CancellationToken CancellationToken { get; set; }
}

/// <summary>A fade whose sender waits for its end.</summary>
public sealed class FullScreenFadeMessageAsync(FullScreenFadeMessage fade) : AsyncRequestMessage<object>
{
    public FullScreenFadeMessage Fade { get; } = fade;
}
