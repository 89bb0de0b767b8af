/*
 * Reports a chest together with a quantity; Incidentals carries a list of these.
 */
namespace Duskmere;

public sealed class ChestsIncidentals : Incidental
{
    public ChestClient? Chest { get; set; }
    public int Quantity { get; set; }
}
