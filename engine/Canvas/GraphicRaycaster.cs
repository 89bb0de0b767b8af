namespace Nightlore.Engine;

/// <summary>
/// Makes the graphics of its canvas take touches; if disabled, they take none. A canvas without one does as the canvas above it, or takes none if it is a root.
/// </summary>
[Requires(typeof(Canvas))]
public sealed class GraphicRaycaster : Component;
