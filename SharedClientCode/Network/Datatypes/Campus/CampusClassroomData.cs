namespace Duskmere;

public sealed class CampusClassroomData : CampusBuildingData
{
    /// <summary>The character that is owned, by the character's name.</summary>
    public Dictionary<string, string>? AssignedMobs { get; set; }
}
