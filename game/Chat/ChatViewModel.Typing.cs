using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class ChatViewModel
{
    private const double SecondsOfTyping = 10;

    [ObservableProperty] private string typingUsersText = "";

    [ObservableProperty, NotifyPropertyChangedFor(nameof(ShowManyTyping)), NotifyPropertyChangedFor(nameof(ActiveChatUsersTyping))]
    private int typingUsersCount;

    /// <summary>Cancels the expiry of a typing user, by room key and user id.</summary>
    private readonly Dictionary<string, Dictionary<string, CancellationTokenSource>> typingSources = [];

    public bool ShowManyTyping => TypingUsersCount > 2;
    public bool ActiveChatUsersTyping => TypingUsersCount is 1 or 2;
    public bool CanSendTypingNotification => activePrivateChatId is not null;

    public void SendTypingNotification() => chatService.SendTypingNotification(activeChatType, activePrivateChatId).Forget();

    public void OnChatTyping(string uid, string? group, string topic, bool isDirect)
    {
        if (chatService.ShouldBlockUser(uid))
            return;
        var key = isDirect ? uid : group ?? topic;
        var source = new CancellationTokenSource();
        if (!typingSources.TryGetValue(key, out var users))
            typingSources.Add(key, users = []);
        if (users.Remove(uid, out var former))
            former.Cancel();
        users[uid] = source;
        UpdateTyping(key);
        ProcessChatTypingSource(uid, key, source.Token).Forget();
    }

    private async Task ProcessChatTypingSource(string uid, string key, CancellationToken cancel)
    {
        await Wait.Seconds(SecondsOfTyping, CancellationToken.None);
        if (!cancel.IsCancellationRequested)
            StopTyping(uid, key);
    }

    private void StopTyping(string uid, string key)
    {
        if (!typingSources.TryGetValue(key, out var users) || !users.Remove(uid, out var source))
            return;
        source.Cancel();
        source.Dispose();
        UpdateTyping(key);
    }

    private void UpdateTyping(string key)
    {
        if (unfilteredPrivateChats.Find(x => x.GroupKey == key) is { } row)
        {
            row.TypingUsers = NamesOfTyping(key);
            ShowPrivateChats();
        }
        if (key == ActiveKey)
            UpdateTyping();
    }

    private void UpdateTyping()
    {
        TypingUsersCount = IsRoom && typingSources.TryGetValue(ActiveKey, out var users) ? users.Count : 0;
        TypingUsersText = NamesOfTyping(ActiveKey) ?? "";
    }

    private string? NamesOfTyping(string key)
    {
        if (!typingSources.TryGetValue(key, out var users) || users.Count == 0)
            return null;
        var names = chatService.NamesforUsersInGroup(key, users.Keys);
        // Before the first message, only the room's title has the writer's name.
        if (names.Count == 0)
            return activePrivateChatId is null ? TextOf("ChatSomebody") : ChatName;
        return string.Join(", ", names);
    }

    private void ClearChatTypingSources()
    {
        foreach (var source in typingSources.Values.SelectMany(static x => x.Values))
        {
            source.Cancel();
            source.Dispose();
        }
        typingSources.Clear();
    }
}
