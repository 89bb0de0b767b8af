namespace Duskmere;

/// <summary>Asks for the player's loyalty data when nothing is set.</summary>
public sealed class VIPRequest : GameRequest
{
    public bool Chest { get; set; }
    public int? LevelToClaim { get; set; }

    /// <summary>The deal's place in the list of its level.</summary>
    public int? DealToClaim { get; set; }
}
