namespace Duskmere;

/// <summary>Lists the account's players per shard, stores client variables or erases the account.</summary>
public sealed class AccountsRequest : GameRequest
{
    [Secret]
    public string? RestoreCode { get; set; }

    public int VariablesShard { get; set; }

    /// <summary>To be stored for that shard.</summary>
    public Dictionary<ClientVariable, string>? Variables { get; set; }

    public bool Erase { get; set; }

    public override bool IsThrottled() => true;

    public override bool RequireValidation() => false;
}
