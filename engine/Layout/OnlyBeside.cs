namespace Nightlore.Engine;

/// <summary>Shows an object only while the window shows more than the screen, such as the outer parts of a map or place.</summary>
public sealed class OnlyBeside : FitsWindow
{
    [Authored] private SceneObject content = null!;

    /// <summary>Shown instead while the window shows less.</summary>
    [Authored] private SceneObject? otherwise;

    /// <summary>How much the window must show on each side.</summary>
    [Authored] private float least = 1;

    protected override void Fit()
    {
        var isWide = Host.Part<GameScreen>().Filled >= least;
        content.SetActive(isWide);
        otherwise?.SetActive(!isWide);
    }
}
