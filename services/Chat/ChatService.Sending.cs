using Duskmere;

namespace Nightlore;

/// <summary>Sending. The player's message is shown at once, and the server's copy replaces it.</summary>
public sealed partial class ChatService
{
    private readonly List<(ChatMessage Message, ChatVariable? Variable, string Topic)> awaitingMessageDispense = [];
    private int awaitingMessageResponse;
    private int localChatMessageId;
    private int localBanner, localBubble, localBadge;

    /// <summary>A group without an answer. The server may have founded it, and does so once for each id.</summary>
    private (HashSet<string> Members, string Call)? unfounded;

    /// <param name="privateKey">The group's key or the other player's user id; null in a public room.</param>
    /// <returns>Whether it was delivered.</returns>
    public Task<bool> SendMessage(string message, string topic, ChatRoomType type, string? privateKey, bool direct) =>
        SendMessageRequest(new() { ChatMessage = new() { ChatBody = message, DirectChat = direct } }, topic, type, privateKey, direct);

    public Task SendStamp(int id, string topic, ChatRoomType type, string? privateKey, bool direct) =>
        SendMessageRequest(new() { ChatMessage = new() { StickerID = id, DirectChat = direct } }, topic, type, privateKey, direct);

    public Task SendTypingNotification(ChatRoomType type, string? privateKey) => SendSilentlyAsync(new() { NotifyTyping = true }, type, privateKey);

    public Task SendMessageLike(string id, ChatRoomType type, string? privateKey) => SendSilentlyAsync(new() { MessageID = id, Like = true }, type, privateKey);

    public Task SendGiftPackage(int stonesAmount, ChatRoomType type, string? privateKey) =>
        networkService.Do(To(new() { ChatMessage = new() { GiveStonesAmount = stonesAmount } }, type, privateKey)).FetchAsync<ChatResponse>();

    public async Task<bool> ClaimGiftPackage(string id, ChatRoomType type, string? privateKey) =>
        await networkService.Do(To(new() { ClaimStones = true, MessageID = id }, type, privateKey)).FetchGoodAsync<ChatResponse>() is not null;

    /// <returns>The new group's key, or null.</returns>
    public async Task<string?> CreateGroupChatAsync(HashSet<string> members)
    {
        if (unfounded?.Members.SetEquals(members) != true)
            unfounded = ([.. members], CallHeader.CreateId());
        if (await networkService.Do(new ChatRequest { AddGroupMembers = members }).WithCallId(unfounded.Value.Call)
            .FetchGoodAsync<ChatResponse>() is not { GroupName: { } group } response)
        {
            return null;
        }
        unfounded = null;
        groupChats[group] = new(response.GroupMembers ?? []);
        return group;
    }

    private static ChatRequest To(ChatRequest request, ChatRoomType type, string? privateKey)
    {
        request.RoomType = type;
        if (type == ChatRoomType.GroupChat)
            request.GroupKey = privateKey;
        else if (type == ChatRoomType.DirectChat)
            request.DirectMessageTarget = privateKey;
        return request;
    }

    private Task SendSilentlyAsync(ChatRequest request, ChatRoomType type, string? privateKey) =>
        networkService.Do(To(request, type, privateKey)).ResponseHandling(ResponseHandling.None).FetchAsync<ChatResponse>();

    private async Task<bool> SendMessageRequest(ChatRequest request, string topic, ChatRoomType type, string? privateKey, bool direct)
    {
        awaitingMessageResponse++;
        var echo = CreateEcho(request.ChatMessage!, topic, type, privateKey, direct);
        try
        {
            TellListeners(x => x.OnChatMessageSending(echo, topic));
            // Removed only now: earlier, a new direct chat would be listed as a group.
            echo.GroupMembers = privateKey is null ? null : MembersOf(privateKey);
            localChatMessages.GetOrCreateForCache(privateKey ?? topic).Add(echo);
            var response = await networkService.Do(To(request, type, privateKey)).ResponseHandling(ResponseHandling.None)
                .WithCallId(echo.Call).FetchGoodAsync<ChatResponse>();
            if (response is not null)
                echo.ServerMessageID = response.IDCreated;
        }
        finally
        {
            if (echo.ServerMessageID is null)
            {
                echo.Status = LocalMessageStatus.Error;
                // It waits in its room, unless something else has been written there meanwhile.
                if (echo.ChatBody is { } text && GetCachedChatInput(type, privateKey).Length == 0)
                    SetCachedChatInput(type, privateKey, text);
                TellListeners(x => x.OnChatMessageError(echo, topic));
            }
            if (--awaitingMessageResponse == 0)
                ReleaseOwnMessages();
        }
        // A history fetched meanwhile may have brought the message already.
        if (HistoryForType(type, privateKey) is { } history)
            SettleEchoes(history, topic);
        if (echo.ServerMessageID is not null)
            ForgetFailed(echo, privateKey ?? topic);
        return echo.ServerMessageID is not null;
    }

    /// <summary>Removes the failed copies of a message that was sent again and has arrived.</summary>
    private void ForgetFailed(LocalChatMessage delivered, string room)
    {
        foreach (var failed in FailedCopies(delivered.ChatBody, room))
        {
            localChatMessages[room].Remove(failed);
            TellListeners(x => x.OnChatMessageForgotten(failed.Id));
        }
    }

    private LocalChatMessage[] FailedCopies(string? text, string room) =>
        text is null ? [] : [.. LocalMessagesForTopic(room).Where(x => x.Status == LocalMessageStatus.Error && x.ChatBody == text)];

    private LocalChatMessage CreateEcho(ChatMessageBase written, string topic, ChatRoomType type, string? privateKey, bool direct)
    {
        var history = HistoryForType(type, privateKey);
        var newest = history?.Messages.LastOrDefault();
        return new()
        {
            RoomType = type,
            Former = history is null ? null : newest?.Id ?? "",
            Call = FailedCopies(written.ChatBody, privateKey ?? topic).FirstOrDefault()?.Call ?? CallHeader.CreateId(),
            Id = $"{localChatMessageId++}",
            ChatBody = written.ChatBody,
            StickerID = written.StickerID,
            Source = Uid,
            SourceName = player.CustomName,
            Favorite = player.Icon,
            GroupKey = privateKey,
            DirectChat = direct,
            // A room is shown in the order of times, and the server's clock may be ahead.
            Utx = Math.Max(CommonUtils.UnixTimeSeconds(), newest?.Utx ?? 0),
            Badge = localBadge,
            Banner = localBanner,
            ChatBubble = localBubble,
            Shard = player.Shard,
            GuildName = membership.Guild?.Name,
            GuildRole = membership.Role ?? GuildRole.Knight,
        };
    }

    private void ReleaseOwnMessages()
    {
        var held = awaitingMessageDispense.ToArray();
        awaitingMessageDispense.Clear();
        foreach (var (message, variable, topic) in held)
            DispenseChatMessage(message, variable, topic);
    }

    /// <summary>Finds the server's copies of what the player has written, also of messages whose answer was lost.</summary>
    private void SettleEchoes(ChatHistory history, string topic)
    {
        foreach (var (room, echoes) in localChatMessages)
        {
            foreach (var echo in echoes.ToArray())
            {
                var start = echo switch
                {
                    { ServerMessageID: not null } => 0,
                    { Former: null } => history.Messages.Count,
                    // An earlier one may have the same words.
                    _ => history.Messages.FindIndex(x => x.Id == echo.Former) + 1,
                };
                if (history.Messages.FindIndex(start, x => (PrivateKeyForMessage(x) ?? topic) == room && IsCopy(x, echo)) is >= 0 and var place)
                    Replace(echo, history.Messages[place], history.Variables.GetValueOrDefault(history.Messages[place].Id), topic);
            }
        }
    }

    private bool TryReplaceEcho(ChatMessage message, ChatVariable? variable, string topic)
    {
        var echoes = LocalMessagesForTopic(PrivateKeyForMessage(message) ?? topic);
        if ((echoes.Find(x => x.ServerMessageID == message.Id) ?? echoes.Find(x => IsCopy(message, x))) is not { } echo)
            return false;
        Replace(echo, message, variable, topic);
        return true;
    }

    private void Replace(LocalChatMessage echo, ChatMessage message, ChatVariable? variable, string topic)
    {
        localChatMessages[PrivateKeyForMessage(message) ?? topic].Remove(echo);
        echo.ServerMessageID = message.Id;
        // It has arrived after all, so it needn't be sent again.
        if (echo.Status == LocalMessageStatus.Error && GetCachedChatInput(echo.RoomType, echo.GroupKey) == echo.ChatBody)
            SetCachedChatInput(echo.RoomType, echo.GroupKey, "");
        TellListeners(x => x.OnChatMessageSent(echo, message, variable, topic));
    }

    /// <summary>Without an answer, only the words tell. The server has tidied them and covered the offensive ones.</summary>
    private bool IsCopy(ChatMessage message, LocalChatMessage echo)
    {
        if (echo.ServerMessageID is { } id)
            return message.Id == id;
        if (echo.Status != LocalMessageStatus.Error || message.Source != Uid || message.StickerID != echo.StickerID)
            return false;
        var (posted, written) = (LettersOf(message.ChatBody), LettersOf(echo.ChatBody));
        return posted.Length == written.Length && posted.Zip(written).All(static x => x.First == x.Second || x.First == '*');

        static char[] LettersOf(string? text) => [.. (text ?? "").Where(static x => !char.IsWhiteSpace(x))];
    }
}
