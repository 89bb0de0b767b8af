using Duskmere;

namespace Nightlore;

/// <summary>The section of the tower on which the player stands. Replaced whole, never changed.</summary>
/// <param name="FirstTime">Nothing was shown before.</param>
/// <param name="CurrentFloorIndex">Floors that are won.</param>
/// <param name="XPProduction">What the campus learns in an hour at this height.</param>
/// <param name="MaxClassLv">The highest level of its buildings.</param>
public sealed record ConquestTowerMapData(bool FirstTime, long CurrentFloorIndex, long XPProduction, long MaxClassLv, ConquestTowerMapConfig Config)
{
    public long CurrentFloor => CurrentFloorIndex + 1;
    public long MaxFloor => Config.EndFloor - Config.StartFloor;
}
