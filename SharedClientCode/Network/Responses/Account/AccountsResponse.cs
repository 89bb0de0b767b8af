namespace Duskmere;

public sealed class AccountsResponse : GameResponse
{
    /// <summary>By shard.</summary>
    public Dictionary<int, SubAccount>? SubAccounts { get; set; }
}
