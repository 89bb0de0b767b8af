using Nightlore.Engine;

namespace Nightlore;

[Gallery("Rhythm", "Screens")]
public sealed class RhythmPage() : ScreenPage("RhythmGame", static _ => ["StageBellTower"]);
