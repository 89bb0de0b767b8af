/*
 * Links platoon types to page numbers, under which the pages themselves are stored.
 */
namespace Duskmere;

public sealed class PlatoonsIncidental : Incidental
{
    public Dictionary<PlatoonType, int>? PlatoonTypeToPage { get; set; }
    public Dictionary<int, PlatoonPage>? PlatoonPages { get; set; }
}
