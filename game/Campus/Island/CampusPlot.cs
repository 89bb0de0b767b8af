using Nightlore.Engine;

namespace Nightlore;

/// <summary>An empty plot on the campus. A tap on it opens the list of buildings.</summary>
public sealed class CampusPlot : Component, IPointerClick
{
    public void OnPointerClick(PointerEvent e) => SceneObject.GetComponentInParent<CampusController>()?.OpenBuildView();
}
