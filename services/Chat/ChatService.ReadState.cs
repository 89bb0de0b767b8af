using System.Text.Json;
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>When the player last read a room, kept on this device.</summary>
public sealed class ChatSaveData
{
    /// <summary>By topic, group or user id.</summary>
    public Dictionary<string, long> LastReads { get; set; } = [];

    /// <summary>Used for rooms that were never opened on this device; 0 when unknown.</summary>
    public long LastReadMin { get; set; }
}

public sealed partial class ChatService
{
    private const double SecondsBeforeSaving = 5;

    /// <summary>For a room without a line, whose time is this device's: the server's clock may be ahead.</summary>
    private const int SecondsOfGrace = 2;

    private static readonly JsonSerializerOptions saveFormat = CommonUtils.CreateOption_DontIgnoreDefaultProperties();

    private readonly FrameTaskSemaphoreSlim saveSemaphore = new();
    private ChatSaveData chatSaveData = new();
    private Task? waitAndSaveTask;

    private string SaveFile => $"{fileService.AbsolutePath("chat")}/{Uid}.json";

    /// <summary>Later times come from a clock that was ahead.</summary>
    private static long LatestLikely => CommonUtils.UnixTimeSeconds() + Constants.SECONDS_IN_DAY;

    /// <summary>Unread messages of the house, groups and direct chats; public rooms don't count.</summary>
    public int Unread => RoomUnread(ChatRoomType.Guild, null) + RoomUnread(ChatRoomType.GuildPrivate, null)
        + privateChatHistorys.Keys.Sum(x => RoomUnread(ChatRoomType.DirectChat, x));

    public event Action? UnreadChanged;

    /// <summary>Keeps the time of the newest line. It comes from the server, and this device's clock may be minutes away from that.</summary>
    /// <param name="key">A public room's topic, a group's key, or the other player's user id.</param>
    public void MarkRoomAsRead(string key)
    {
        var latest = LatestLikely;
        var newest = (PublicHistoryOf(key) ?? privateChatHistorys.GetValueOrDefault(key))?.Messages.FindLast(x => x.Utx < latest);
        chatSaveData.LastReads[key] = newest?.Utx ?? CommonUtils.UnixTimeSeconds() + SecondsOfGrace;
        NotificationBubble_ChatUnread();
        SaveChatDataAsync().Forget();
    }

    public int RoomUnread(ChatRoomType type, string? privateChatId)
    {
        if (HistoryForType(type, privateChatId) is not { } history || privateChatId is not null && ShouldBlockUser(privateChatId))
            return 0;
        var key = privateChatId ?? TopicForType(type) ?? "";
        if (!chatSaveData.LastReads.TryGetValue(key, out var read))
            read = chatSaveData.LastReadMin;
        // What a house has said before the player moved in isn't news.
        if (type is ChatRoomType.Guild or ChatRoomType.GuildPrivate && membership.Guild?.Members?.GetValueOrDefault(Uid) is { } member)
            read = Math.Max(read, member.JoinUTX - 1);
        // The line that was read last, if it is still there: later ones have an earlier time after an evening with a clock that was ahead.
        var last = history.Messages.FindLastIndex(x => x.Utx == read);
        if (last < 0)
            last = history.Messages.FindLastIndex(x => x.Utx < read);
        var latest = LatestLikely;
        return history.Messages.Skip(last + 1).Count(x => !ShouldBlockMessage(x) && (read == 0 || x.Source != Uid && x.Utx < latest));
    }

    public bool AnyPrivateHasUnread()
    {
        if (!privateChatHistorys.Keys.Any(x => RoomUnread(ChatRoomType.DirectChat, x) > 0))
            return false;
        RaiseUnread();
        return true;
    }

    /// <summary>Updates the chat's red dot, which public rooms never raise.</summary>
    public void NotificationBubble_ChatUnread()
    {
        if (RoomUnread(ChatRoomType.Guild, null) > 0 || RoomUnread(ChatRoomType.GuildPrivate, null) > 0)
            RaiseUnread();
        else if (!AnyPrivateHasUnread())
            messenger.Send(new NotificationBubbleViewedMessage(NotificationFlags.ChatUnread));
        UnreadChanged?.Invoke();
    }

    private void NotificationBubble_ChatUnread(ChatRoomType type, string? privateChatId)
    {
        if (RoomUnread(type, privateChatId) == 0)
            return;
        RaiseUnread();
        UnreadChanged?.Invoke();
    }

    private void RaiseUnread() => messenger.Send(new NotificationBubbleMessage(NotificationFlags.ChatUnread));

    private async Task LoadChatDataAsync()
    {
        chatSaveData = new() { LastReadMin = loginNews.LastReadMin };
        if (!fileService.Exists(SaveFile) || await fileService.ReadAllTextAsync(SaveFile) is not { Length: > 0 } text)
        {
            // Keeps the time of this login, since the next one would count all earlier messages as read.
            SaveChatDataAsync().Forget();
            return;
        }
        try
        {
            chatSaveData = CommonUtils.Deserialize<ChatSaveData>(text) ?? chatSaveData;
            var (now, latest) = (CommonUtils.UnixTimeSeconds(), LatestLikely);
            foreach (var (room, _) in chatSaveData.LastReads.Where(x => x.Value > latest).ToArray())
                chatSaveData.LastReads[room] = now;
            if (chatSaveData.LastReadMin > latest)
                chatSaveData.LastReadMin = now;
        }
        catch (Exception e)
        {
            logger.LogWarning(Tag, $"{SaveFile} can't be read, so all rooms count as read until the last login: {e.Message}");
        }
    }

    /// <summary>Waits before saving, so that reading several rooms saves once.</summary>
    private async Task SaveChatDataAsync()
    {
        if (waitAndSaveTask is not null)
            return;
        waitAndSaveTask = Wait.Seconds(SecondsBeforeSaving);
        await waitAndSaveTask;
        waitAndSaveTask = null;
        var (path, text) = (SaveFile, CommonUtils.Serialize(chatSaveData, saveFormat));
        using var held = await saveSemaphore.EnterAsync();
        fileService.CreateDirectory("chat");
        await fileService.WriteAllTextAsync(path, text);
    }
}
