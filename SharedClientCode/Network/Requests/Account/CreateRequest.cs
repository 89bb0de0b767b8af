namespace Duskmere;

public sealed class CreateRequest : GameRequest
{
    public int Shard { get; set; }

    /// <summary>The device's advertising id.</summary>
    [Secret]
    public string? Adid { get; set; }

    public string? Platform { get; set; }
    public string? Device { get; set; }

    /// <summary>The restore code of the account that gets a player on one more shard.</summary>
    [Secret]
    public string? Account { get; set; }

    public string? Lang { get; set; }
    public string? Region { get; set; }

    public override bool IsThrottled() => true;

    public override bool RequireValidation() => false;
}
