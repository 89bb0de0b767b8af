using Nightlore.Engine;

namespace Brindle;

/// <summary>A map to move over, on which small people and cats walk about. Those that are tapped take a rest.</summary>
[Gallery("Map", "Foundation")]
public sealed class MapPage() : TemplatePage("Gallery/Map");
