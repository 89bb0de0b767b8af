using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// The street above the line-ups takes the height that three of them leave. Three people sit there on a bench, or further down where it is too low for one.
/// </summary>
public sealed class TeamStage : Component
{
    private const float Least = 400;
    private const float Most = 640;
    private const float WithBench = 600;

    /// <summary>Three line-ups and the gap above them.</summary>
    private const float Lineups = 960;

    /// <summary>Where the picture of the street begins, so that people stand on the ground.</summary>
    private const float StreetWithBench = -1078;
    private const float StreetAlone = -1226;

    [Authored] private LayoutElement m_Stage = null!;
    [Authored] private RectTransform m_Street = null!;
    [Authored] private SceneObject m_Bench = null!;
    [Authored] private SceneObject? m_LowBench;

    protected override void OnCreated() => Arrange();

    protected override void OnRectChanged() => Arrange();

    private void Arrange()
    {
        var height = Math.Clamp(SceneObject.Rect.Rect.Height - Lineups, Least, Most);
        var hasBench = height >= WithBench;
        m_Stage.PreferredHeight = height;
        m_Street.AnchoredPosition = new(0, hasBench ? StreetWithBench : StreetAlone);
        m_Bench.SetActive(hasBench);
        m_LowBench?.SetActive(!hasBench);
    }
}
