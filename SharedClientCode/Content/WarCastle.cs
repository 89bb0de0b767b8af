namespace Duskmere;

public sealed class WarCastle
{
    /// <summary>1 to 3: a guild may attack when its own points plus 1 reach this.</summary>
    public int Points { get; set; }

    public string Name { get; set; } = null!;
    public List<string>? Adjacents { get; set; }

    /// <summary>Package for holding the castle.</summary>
    public string? HoldPackage { get; set; }

    public string Template { get; set; } = null!;
    public string? House { get; set; }

    /// <summary>The castle's position on the map, unless its template has one.</summary>
    public float? X { get; set; }

    public float? Y { get; set; }

    public string LocalizationKey(int warMap, bool isCluster) => WarConstants.CastleNameKey(warMap, Name, isCluster);
}
