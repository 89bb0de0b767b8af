namespace Nightlore.Engine;

/// <summary>Adapts its object whenever the window shows more or less beside the screen.</summary>
public abstract class FitsWindow : Component
{
    protected override void OnEnabled()
    {
        Host.Part<GameScreen>().Resized += Fit;
        Fit();
    }

    protected override void OnDisabled() => Host.Part<GameScreen>().Resized -= Fit;

    protected abstract void Fit();
}
