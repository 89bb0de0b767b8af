namespace Duskmere;

public static class ConquestTowerMapUtility
{
    public static ConquestTowerMapConfig? GetCurrentMap(List<ConquestTowerMapConfig> maps, long floor) =>
        maps.Find(map => map.StartFloor <= floor && floor <= map.EndFloor);
}
