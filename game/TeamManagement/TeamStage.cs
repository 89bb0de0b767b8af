using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The street above the line-ups takes the height that three of them leave. It has a bench where there is room and a substitute to sit on it.</summary>
public sealed class TeamStage : BoundWidget<bool>
{
    private const float Least = 400;
    private const float Most = 640;
    private const float WithBench = 600;

    /// <summary>Three line-ups and the gap above them.</summary>
    private const float Lineups = 960;

    /// <summary>Where the picture of the street begins, so that people stand on the ground.</summary>
    private const float StreetWithBench = -1078;
    private const float StreetAlone = -1226;

    [Authored] private PropertyBindingReference<bool> m_HasSleepers = new();
    [Authored] private LayoutElement m_Stage = null!;
    [Authored] private RectTransform m_Street = null!;
    [Authored] private SceneObject m_Bench = null!;

    protected override PropertyBindingReference<bool> Reference => m_HasSleepers;

    protected override void OnCreated()
    {
        base.OnCreated();
        Arrange();
    }

    protected override void OnValue(bool value) => Arrange();

    protected override void OnRectChanged() => Arrange();

    private void Arrange()
    {
        var height = Math.Clamp(SceneObject.Rect.Rect.Height - Lineups, Least, Most);
        var hasBench = height >= WithBench && m_HasSleepers.GetValue();
        m_Stage.PreferredHeight = height;
        m_Street.AnchoredPosition = new(0, hasBench ? StreetWithBench : StreetAlone);
        m_Bench.SetActive(hasBench);
    }
}
