using Nightlore.Engine;

namespace Nightlore;

/// <summary>Home with everything that it tells.</summary>
[Gallery("HomeHub", "Screens")]
public sealed class HomeHubPage() : ScreenPage("Home");
