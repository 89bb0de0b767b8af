/*
 * Holds the state of a campus: buildings in three dictionaries by name, reports, conversations and
 * what production carries over. Any of the dictionaries may be null. TryGetBuilt treats a null one
 * as empty, and ContainsBuilt relies on it.
 */
using System.Diagnostics.CodeAnalysis;

namespace Duskmere;

public sealed class CampusData
{
    public Dictionary<string, CampusClassroomData>? Classrooms { get; set; }
    public Dictionary<string, CampusBuildingData>? Playrooms { get; set; }
    public Dictionary<string, CampusBuildingData>? Objects { get; set; }
    public Dictionary<string, CampusReportData>? Reports { get; set; }
    public Dictionary<string, bool[]>? CharacterConvoClaimed { get; set; }

    /// <summary>The conversation that a character offers now.</summary>
    public Dictionary<string, int>? CharacterConversations { get; set; }

    /// <summary>This and the other remainders: what production still owes, below one item.</summary>
    public float HistoryRemainder { get; set; }

    public float ArcaneRemainder { get; set; }
    public float ArcadeRemainder { get; set; }
    public float PeculiarityRemainder { get; set; }
    public float XpGemsRemainder { get; set; }
    public long AccessorySeconds { get; set; }
    public int AccessoryHandoutIndex { get; set; }
    public int AccessoryHandoutLastTier { get; set; }
    public List<string>? LastFFMobs { get; set; }

    public bool ContainsBuilt(string name) => TryGetBuilt(name, out _);

    /// <summary>
    /// Reports are not searched. The attribute lets callers use buildingData without a null check
    /// once the result is true.
    /// </summary>
    public bool TryGetBuilt(string name, [NotNullWhen(true)] out CampusBuildingData? buildingData)
    {
        // The first match wins, in the order classrooms, playrooms, objects, so a name in two of
        // them gives the earlier building.
        buildingData = Classrooms?.GetValueOrDefault(name) ?? Playrooms?.GetValueOrDefault(name) ?? Objects?.GetValueOrDefault(name);
        return buildingData != null;
    }
}
