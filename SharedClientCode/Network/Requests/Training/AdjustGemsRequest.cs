namespace Duskmere;

public sealed class AdjustGemsRequest : GameRequest
{
    public string? Mob { get; set; }
    public bool PostCard { get; set; }
    public bool Accessory { get; set; }
    public string? SubAccessory { get; set; }

    /// <summary>All gems of the item, in the order of their slots.</summary>
    public List<string>? Gems { get; set; }
}
