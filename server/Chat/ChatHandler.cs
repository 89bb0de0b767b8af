using Duskmere;

namespace Nightlore.Server;

internal sealed class ChatHandler : RequestHandler<ChatRequest, ChatResponse>
{
    public override ChatResponse Answer(ChatRequest request, Call call)
    {
        var response = new ChatResponse();
        if (request.BlockUser is { } blocked)
            Blocks.Add(blocked, call);
        if (request.UnblockUser is { } unblocked)
            Blocks.Remove(unblocked, call);
        if (request.ListBlockedUsers)
            response.BlockedUsers = [.. Blocks.Of(call.Player.Uid, call.World)];
        if (request.AckPing is { } sender && call.FindPlayer(sender) is not null)
            call.Tell([sender], new() { AckFrom = call.Player.Uid });
        if (request.AddGroupMembers is { } invited)
            Invite(invited, request, response, call);
        else if (request.RemoveGroupMember is { } removed)
            Remove(removed, request, call);
        if (request.ChatMessage is { } message)
            response.IDCreated = Messages.Post(request, message, call);
        else if (request is { Like: true, MessageID: { } liked })
            Messages.Like(liked, ChatRoom.Of(request, call), call.Player.Uid, call);
        else if (request is { ClaimStones: true, MessageID: { } reward } && reward == HouseGift.IdOf(call.Player.ProfileSeen.Gid))
            HouseGift.Claim(call);
        else if (request is { ClaimStones: true, MessageID: { } gift })
            Messages.ClaimGift(gift, ChatRoom.Of(request, call), call.Player, call);
        else if (request.NotifyTyping)
            TellTyping(ChatRoom.Of(request, call), call.Player.Uid, call);
        return response;
    }

    public static void TellTyping(ChatRoom room, string uid, Call call)
    {
        var packet = new ChatStreamPacket { TypingUid = uid, TypingGroup = room.Key, TypingDirect = room is { Members: not null, Key: null } ? uid : null };
        foreach (var topic in room.Room.Topics)
            call.Publish(topic, new() { ChatStreamPacket = packet });
    }

    private static void Invite(HashSet<string> invited, ChatRequest request, ChatResponse response, Call call)
    {
        var key = request.GroupKey;
        if (key is null)
            key = ChatGroup.Found(invited, call);
        else
            Own(key, call).Invite(invited, key, call);
        response.GroupName = key;
        response.GroupMembers = ChatGroup.NamesOf(call.World.Find<ChatGroup>(key)!.Members, call.World);
    }

    /// <summary>Lets a member leave. Nobody can remove others.</summary>
    private static void Remove(string uid, ChatRequest request, Call call)
    {
        if (uid != call.Player.Uid)
            throw new Refusal(APIExceptionConstants.NOT_ALLOWED);
        Own(request.GroupKey, call).Remove(uid, request.GroupKey!, call.World);
    }

    private static ChatGroup Own(string? key, Call call)
    {
        if (key is null || call.World.Find<ChatGroup>(key) is not { } group)
            throw new Refusal(APIExceptionConstants.GROUP_CHAT_DOES_NOT_EXIST);
        return group.Members.Contains(call.Player.Uid) ? group : throw new Refusal(APIExceptionConstants.NOT_IN_GROUP_CHAT);
    }
}
