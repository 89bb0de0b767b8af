using Duskmere;

namespace Nightlore.Server;

/// <summary>Gives a fresh token for the live caches and topics, every time.</summary>
internal sealed class MessageFeedHandler : RequestHandler<MessageFeedRequest, MessageFeedResponse>
{
    public override MessageFeedResponse Answer(MessageFeedRequest request, Call call)
    {
        var response = new MessageFeedResponse();
        response.Incidentals.SubscribeToken = Access.CreatePass(Passes.Subscribe, call.Player.Uid, call.Now + Passes.SubscribeSeconds, call);
        return response;
    }
}
