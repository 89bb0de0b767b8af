namespace Duskmere;

public sealed class ImproveGemRequest : GameRequest
{
    public string? Mob { get; set; }
    public bool PostCard { get; set; }
    public bool Accessory { get; set; }

    /// <summary>Its place among the character's sub-accessories.</summary>
    public int? SubAccessory { get; set; }

    public string? Gem { get; set; }
    public int LevelsToAdd { get; set; }
}
