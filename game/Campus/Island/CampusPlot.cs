using Nightlore.Engine;

namespace Nightlore;

/// <summary>A free place on the campus. A tap tells what can be built.</summary>
public sealed class CampusPlot : Component, IPointerClick
{
    public void OnPointerClick(PointerEvent e) => SceneObject.GetComponentInParent<CampusController>()?.OpenBuildView();
}
