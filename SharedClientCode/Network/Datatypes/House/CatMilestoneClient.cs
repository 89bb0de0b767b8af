/*
 * Holds a number of cat visits as a milestone; Incidentals sends these by key.
 */
namespace Duskmere;

public sealed class CatMilestoneClient
{
    public int Visits { get; set; }
}
