using Nightlore.Engine;

namespace Nightlore;

[Gallery("Teams", "Game")]
public sealed class TeamsPage() : ScreenPage("TeamManagement");
