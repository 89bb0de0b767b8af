namespace Nightlore.Engine;

/// <summary>Reaches over all that is seen beside the screen, too. For what is as wide as the screen.</summary>
public sealed class FillsWindow : Component
{
    private float reach;

    protected override void OnEnabled()
    {
        Host.Part<GameScreen>().Resized += Fit;
        Fit();
    }

    protected override void OnDisabled() => Host.Part<GameScreen>().Resized -= Fit;

    private void Fit()
    {
        var more = Host.Part<GameScreen>().Beside - reach;
        if (more == 0)
            return;
        reach += more;
        var rect = SceneObject.Rect;
        (rect.OffsetMin, rect.OffsetMax) = (rect.OffsetMin - new System.Numerics.Vector2(more, 0), rect.OffsetMax + new System.Numerics.Vector2(more, 0));
    }
}
