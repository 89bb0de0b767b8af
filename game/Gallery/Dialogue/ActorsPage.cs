using Nightlore.Engine;

namespace Nightlore;

/// <summary>Three characters in a scene of a minute, with all their expressions, motions and parameters to try.</summary>
[Gallery("Actors", "Stories")]
public sealed class ActorsPage() : TemplatePage("Gallery/Actors");
