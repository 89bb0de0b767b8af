using Duskmere;

namespace Nightlore.Server;

/// <summary>Keeps whom the player has blocked.</summary>
internal sealed class ChatHandler : RequestHandler<ChatRequest, ChatResponse>
{
    public override ChatResponse Answer(ChatRequest request, Call call)
    {
        if (request is not
            {
                ChatMessage: null, GroupKey: null, DirectMessageTarget: null, RemoveGroupMember: null, AddGroupMembers: null, NotifyTyping: false,
                MessageID: null, Like: false, ClaimStones: false, AckPing: null,
            })
            throw new UnansweredException("messages and rooms");

        if (request.BlockUser is { } blocked)
            Blocks.Add(blocked, call);
        if (request.UnblockUser is { } unblocked)
            Blocks.Remove(unblocked, call);
        return new() { BlockedUsers = request.ListBlockedUsers ? [.. Blocks.Of(call.Player.Uid, call.World)] : null };
    }
}
