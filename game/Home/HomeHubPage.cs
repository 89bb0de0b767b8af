using Nightlore.Engine;

namespace Nightlore;

/// <summary>The gallery's pages of the home screen.</summary>
[Gallery("HomeHub", "Screens")]
public sealed class HomeHubPage() : ScreenPage("Home");
