using Nightlore.Engine;

namespace Nightlore;

[Gallery("Rhythm", "Screens")]
public sealed class RhythmPage() : ScreenPage("Rhythm", static _ => ["StageBellTower"]);
