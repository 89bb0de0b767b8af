using Nightlore.Engine;

namespace Nightlore;

/// <summary>Moves an object out of the screen to its left where a wide window has room for it, so that it covers nothing on the screen.</summary>
public sealed class StandsBesideScreen : Component
{
    /// <summary>Distance to the edge of the screen.</summary>
    [Authored] private float gap = 32;
    private float usual;

    protected override void OnCreated() => usual = SceneObject.Rect.AnchoredPosition.X;

    protected override void OnEnabled()
    {
        Host.Part<GameScreen>().Resized += Fit;
        Fit();
    }

    protected override void OnDisabled() => Host.Part<GameScreen>().Resized -= Fit;

    private void Fit()
    {
        var rect = SceneObject.Rect;
        var hasRoom = Host.Part<GameScreen>().Filled >= rect.Width + 2 * gap;
        rect.AnchoredPosition = rect.AnchoredPosition with { X = hasRoom ? -rect.Width - gap : usual };
    }
}
