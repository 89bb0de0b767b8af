using Duskmere;

namespace Nightlore.Server;

internal sealed class RestoreHandler : RequestHandler<RestoreRequest, RestoreResponse>
{
    public override RestoreResponse Answer(RestoreRequest request, Call call)
    {
        var (owner, account) = Account.Open(request.RestoreCode, call);
        if (request.Unerase && account.EraseAt is not null)
            account.Plan(null, owner, call.World);
        var uid = account.PlayerOn(request.Shard, call.World);
        // The player's record was damaged: the code shows to which account it belongs.
        if (call.World.Find<PlayerRecord>(uid) is null)
            call.World.Store(uid, new PlayerRecord { Account = owner });
        Mail.TellOfLoss(uid, call);
        // A request that only cancels the erasure keeps the present credential.
        if (!request.Unerase)
            account.LockOutOthers(call.World);
        return new()
        {
            Clid = Access.CredentialOf(uid, call),
            Uid = uid,
            EraseAt = account.EraseAt,
            ClientVariables = call.World.Get<PlayerRecord>(uid).ClientVariables,
        };
    }
}
