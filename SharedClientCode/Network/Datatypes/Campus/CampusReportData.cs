/*
 * Holds a report's name and level, as a type unrelated to CampusBuildingData.
 */
namespace Duskmere;

public sealed class CampusReportData
{
    public string? Name { get; set; }
    public int Level { get; set; }
}
