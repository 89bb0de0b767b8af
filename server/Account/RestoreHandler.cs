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
        // Its record was damaged: the code tells to whom the player belongs.
        if (call.World.Find<PlayerRecord>(uid) is null)
            call.World.Store(uid, new PlayerRecord { Account = owner });
        Mail.TellOfLoss(uid, call);
        // Who only keeps the account goes on with the credential at hand.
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
