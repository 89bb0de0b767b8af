namespace Duskmere;

public sealed class ResetCommonEquipableRequest : GameRequest
{
    public string? HeldBy { get; set; }
    public bool PostCard { get; set; }
    public bool Accessory { get; set; }

    /// <summary>Its place among the character's sub-accessories.</summary>
    public int? SubAccessory { get; set; }

    public bool ResetLevel { get; set; }
}
