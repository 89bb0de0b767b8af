using Duskmere;

namespace Nightlore;

/// <summary>The section of the tower that the player has reached. Never changed, only replaced as a whole.</summary>
/// <param name="FirstTime">Whether nothing was shown before.</param>
/// <param name="CurrentFloorIndex">The number of floors the player has won.</param>
/// <param name="XPProduction">Experience that the campus earns in an hour at this floor.</param>
/// <param name="MaxClassLv">The highest level of buildings at this floor.</param>
public sealed record ConquestTowerMapData(bool FirstTime, long CurrentFloorIndex, long XPProduction, long MaxClassLv, ConquestTowerMapConfig Config)
{
    public long CurrentFloor => CurrentFloorIndex + 1;
    public long MaxFloor => Config.EndFloor - Config.StartFloor;
}
