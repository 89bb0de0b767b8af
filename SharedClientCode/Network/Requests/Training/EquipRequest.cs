namespace Duskmere;

/// <summary>All that the character holds after the change.</summary>
public sealed class EquipRequest : GameRequest
{
    public string? Mob { get; set; }
    public string? PostCard { get; set; }
    public string? AccessoryID { get; set; }
    public string[]? SpiritIDs { get; set; }
    public string[]? SubAccessoriesIDs { get; set; }

    /// <summary>From the item that is replaced.</summary>
    public bool TransferPeculiarityRank { get; set; }

    /// <summary>From the item that is replaced.</summary>
    public bool TransferHistoryNatureLevel { get; set; }
}
