/*
 * Holds a building's name and level, which CampusClassroomData extends with assigned characters.
 */
namespace Duskmere;

public class CampusBuildingData
{
    public string? Name { get; set; }
    public int Level { get; set; }
}
