namespace Nightlore.Engine;

/// <summary>Something below it is there only while more is seen than the screen itself: what a map or a place shows further out.</summary>
public sealed class OnlyBeside : FitsWindow
{
    [Authored] private SceneObject content = null!;

    /// <summary>Shown while nothing beside the screen is seen.</summary>
    [Authored] private SceneObject? otherwise;

    protected override void Fit()
    {
        var isWide = Host.Part<GameScreen>().Filled > 0;
        content.SetActive(isWide);
        otherwise?.SetActive(!isWide);
    }
}
