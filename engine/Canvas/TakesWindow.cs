namespace Nightlore.Engine;

/// <summary>While it is there, the screen shows what lies on both sides of it, as far as the window is wider.</summary>
public sealed class TakesWindow : Component
{
    /// <summary>What fades in and out with all that it shows.</summary>
    [Authored] private CanvasGroup? content;

    internal bool CoversAll => content == null || content.Alpha >= 1;

    protected override void OnEnabled() => Host.Part<GameScreen>().Add(this);

    protected override void OnDisabled() => Host.Part<GameScreen>().Remove(this);
}
