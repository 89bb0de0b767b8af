namespace Nightlore;

/// <summary>A new piece for a place on a character, and what goes over to it from the piece that is worn there now.</summary>
public sealed class TransferEquipmentMessage
{
    public PostCardInstanceDetails? PostCardDetails { get; set; }
    public AccessoryInstanceDetails? AccessoryInstanceDetails { get; set; }
    public int SubAccessoryIndex = -1;
    public bool TransferPeculiarityRank { get; set; }

    /// <summary>Both kinds of research.</summary>
    public bool TransferHistoryNatureLevel { get; set; }
    public bool TransferGems { get; set; }
}
