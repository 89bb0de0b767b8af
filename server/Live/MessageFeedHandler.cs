using Duskmere;

namespace Nightlore.Server;

/// <summary>Gives a fresh token for the live caches and topics, every time.</summary>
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
