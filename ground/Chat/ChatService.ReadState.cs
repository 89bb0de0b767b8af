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

    /// <summary>For all rooms that were never opened here; 0 if nobody knows.</summary>
    public long LastReadMin { get; set; }
}

public sealed partial class ChatService
{
    private const double SecondsBeforeSaving = 5;

    /// <summary>The server's clock may be ahead.</summary>
    private const int SecondsOfGrace = 2;

    private static readonly JsonSerializerOptions saveFormat = CommonUtils.CreateOption_DontIgnoreDefaultProperties();

    private readonly FrameTaskSemaphoreSlim saveSemaphore = new();
    private ChatSaveData chatSaveData = new();
    private Task? waitAndSaveTask;

    private string SaveFile => $"{fileService.AbsolutePath("chat")}/{Uid}.json";

    /// <summary>In the house, in groups and from friends; the school's rooms don't count.</summary>
    public int Unread => RoomUnread(ChatRoomType.Guild, null) + RoomUnread(ChatRoomType.GuildPrivate, null) + privateChatHistorys.Keys.Sum(x => RoomUnread(ChatRoomType.DirectChat, x));

    public event Action? UnreadChanged;

    /// <param name="key">A public room's topic, a group, or the other's user id.</param>
    public void MarkRoomAsRead(string key)
    {
        chatSaveData.LastReads[key] = CommonUtils.UnixTimeSeconds() + SecondsOfGrace;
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
        // What was written while a clock was ahead would be new for as long as that.
        var latest = CommonUtils.UnixTimeSeconds() + Constants.SECONDS_IN_DAY;
        return history.Messages.Count(x => !ShouldBlockMessage(x) && (read == 0 || x.Source != Uid && x.Utx > read && x.Utx < latest));
    }

    public bool AnyPrivateHasUnread()
    {
        if (!privateChatHistorys.Keys.Any(x => RoomUnread(ChatRoomType.DirectChat, x) > 0))
            return false;
        RaiseUnread();
        return true;
    }

    /// <summary>Sets the red dot for the whole chat. The school's rooms never raise it.</summary>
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
            // The next login would count everything as read that was said until this one.
            SaveChatDataAsync().Forget();
            return;
        }
        try
        {
            chatSaveData = CommonUtils.Deserialize<ChatSaveData>(text) ?? chatSaveData;
            var now = CommonUtils.UnixTimeSeconds();
            foreach (var (room, read) in chatSaveData.LastReads.Where(x => x.Value > now + SecondsOfGrace).ToArray())
                chatSaveData.LastReads[room] = now;
            chatSaveData.LastReadMin = Math.Min(chatSaveData.LastReadMin, now);
        }
        catch (Exception e)
        {
            logger.LogWarning(Tag, $"{SaveFile} can't be read, so all rooms count as read until the last login: {e.Message}");
        }
    }

    /// <summary>Whoever reads many rooms in a row writes once.</summary>
    private async Task SaveChatDataAsync()
    {
        if (waitAndSaveTask is not null)
            return;
        waitAndSaveTask = Wait.Seconds(SecondsBeforeSaving);
        await waitAndSaveTask;
        waitAndSaveTask = null;
        var (path, text) = (SaveFile, CommonUtils.Serialize(chatSaveData, saveFormat));
        await saveSemaphore.WaitAsync();
        try
        {
            fileService.CreateDirectory("chat");
            await fileService.WriteAllTextAsync(path, text);
        }
        finally
        {
            saveSemaphore.Release();
        }
    }
}
