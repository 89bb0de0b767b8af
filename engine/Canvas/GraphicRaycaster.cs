namespace Nightlore.Engine;

/// <summary>Lets the graphics of its canvas take touches. A canvas without one, or with a disabled one, is looked through.</summary>
[Requires(typeof(Canvas))]
public sealed class GraphicRaycaster : Component;
