namespace Duskmere;

/// <summary>Moves the device to an existing account, or calls off the erasing of one.</summary>
public sealed class RestoreRequest : GameRequest
{
    public int Shard { get; set; }
    public int FromShard { get; set; }

    [Secret]
    public string? RestoreCode { get; set; }

    public bool Unerase { get; set; }

    public override bool IsThrottled() => true;

    public override bool RequireValidation() => false;
}
