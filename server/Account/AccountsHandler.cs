using Duskmere;

namespace Nightlore.Server;

/// <summary>Lists an account's players. Before that, it stores client variables or the day of erasure, if the request has them.</summary>
internal sealed class AccountsHandler : RequestHandler<AccountsRequest, AccountsResponse>
{
    private const int LongestVariable = 1024;

    public override AccountsResponse Answer(AccountsRequest request, Call call)
    {
        var (owner, account) = Account.Open(request.RestoreCode, call);
        if (request.Variables is { } variables)
            Keep(variables, account.PlayerOn(request.VariablesShard, call.World), call.World);
        if (request.Erase && account.EraseAt is null)
            account.Plan(call.Now + Account.SecondsBeforeErasing, owner, call.World);
        return new() { SubAccounts = account.Players.ToDictionary(x => x.Key, x => Describe(x.Value, call)) };
    }

    private static void Keep(Dictionary<ClientVariable, string> variables, string uid, World world)
    {
        var record = world.Get<PlayerRecord>(uid);
        foreach (var (name, text) in variables)
        {
            if (!Enum.IsDefined(name) || text is not { Length: <= LongestVariable })
                throw new Refusal(APIExceptionConstants.NOT_ALLOWED);
            record.ClientVariables[name] = text;
        }
        world.Store(uid, record);
    }

    private static SubAccount Describe(string uid, Call call)
    {
        // A player whose profile can't be read gets a new one with the next login.
        var profile = call.World.Find<UserDataIncidental>(uid) ?? new();
        return new()
        {
            Uid = uid,
            Clid = Access.CredentialOf(uid, call),
            Name = profile.CustomName ?? "",
            Favorite = profile.Favorite,
            Xp = profile.Exp,
            Created = profile.Created,
            Last = profile.LastLogin,
            ClientVariables = call.World.Get<PlayerRecord>(uid).ClientVariables,
        };
    }
}
