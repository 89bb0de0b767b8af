using Duskmere;

namespace Nightlore.Server;

/// <summary>Creates a new token for the live caches and topics.</summary>
internal sealed class MessageFeedHandler : RequestHandler<MessageFeedRequest, MessageFeedResponse>
{
    public override MessageFeedResponse Answer(MessageFeedRequest request, Call call)
    {
        var response = new MessageFeedResponse();
        response.Incidentals.SubscribeToken = CreateToken(call.Player.Uid, call);
        return response;
    }

    public static string CreateToken(string uid, Call call) => Access.CreatePass(Passes.Subscribe, uid, call.Now + Passes.SubscribeSeconds, call);
}
