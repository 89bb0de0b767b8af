namespace Nightlore.Engine;

/// <summary>Shows an object only while the window shows more than the screen, such as the outer parts of a map or place.</summary>
public sealed class OnlyBeside : FitsWindow
{
    [Authored] private SceneObject content = null!;

    /// <summary>Shown instead while the window shows only the screen.</summary>
    [Authored] private SceneObject? otherwise;

    protected override void Fit()
    {
        var isWide = Host.Part<GameScreen>().Filled > 0;
        content.SetActive(isWide);
        otherwise?.SetActive(!isWide);
    }
}
