using Duskmere;

namespace Nightlore.Server;

/// <summary>Gives the player the presents of the named letters, all or none, and returns the remaining ones.</summary>
internal sealed class MailboxHandler : RequestHandler<MailboxRequest, MailboxResponse>
{
    public override MailboxResponse Answer(MailboxRequest request, Call call)
    {
        var mailbox = request.MailIDs is null ? Mail.PayOutOld(call) : call.World.Get<Mailbox>(call.Player.Uid);
        foreach (var id in request.MailIDs ?? [])
        {
            if (mailbox.Letters.Find(x => x.Id == id) is not { } letter)
                throw new Refusal(APIExceptionConstants.ALREADY_CLAIMED);
            mailbox.Letters.Remove(letter);
            call.World.Store(call.Player.Uid, mailbox);
            call.Player.Receive(letter.Payout!);
        }
        return new() { Incidentals = { Mailbox = mailbox.Letters } };
    }
}

internal sealed class PassiveMailCheckHandler : RequestHandler<PassiveMailCheckRequest, PassiveMailCheckResponse>
{
    public override PassiveMailCheckResponse Answer(PassiveMailCheckRequest request, Call call) =>
        new() { Incidentals = { Mailbox = Mail.PayOutOld(call).Letters } };
}
