namespace Duskmere;

public sealed class CatGiftClient
{
    public string Cat { get; set; } = null!;
    public string Package { get; set; } = null!;

    /// <summary>Key of the message that comes with the gift.</summary>
    public string LocKey { get; set; } = null!;

    public bool IsMilestoneGift { get; set; }
}
