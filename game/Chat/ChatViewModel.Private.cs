using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The list of private chats: the house's notice board first, then by their latest message.</summary>
public sealed partial class ChatViewModel
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasNoPrivateChats))] private ListModel<ChatPrivateChatListElementViewModel>? privateChats;

    /// <summary>Completes with the list when the screen has opened.</summary>
    [ObservableProperty] private Task<ListModel<ChatPrivateChatListElementViewModel>?>? privateChatsTask;

    private readonly List<ChatPrivateChatListElementViewModel> unfilteredPrivateChats = [];
    private ChatPrivateFilter privateFilter;

    public bool HasNoPrivateChats => PrivateChats is { Count: 0 };

    /// <summary>A new group wouldn't appear among the direct chats, so the button hides there.</summary>
    public bool CanCreateGroup => IsList && privateFilter != ChatPrivateFilter.Direct;

    public async Task<ListModel<ChatPrivateChatListElementViewModel>?> InitializeAsync()
    {
        var icons = await chatService.IconsForDirectChatsAsync();
        unfilteredPrivateChats.Clear();
        unfilteredPrivateChats.AddRange(chatService.GroupChats.Keys.Select(x => CreateRow(x, isDirect: false)));
        foreach (var key in chatService.DirectChats.Keys.Where(x => !chatService.ShouldBlockUser(x)))
        {
            var row = CreateRow(key, isDirect: true);
            row.DirectChatIcon = icons.GetValueOrDefault(key);
            unfilteredPrivateChats.Add(row);
        }
        if (membership.Guild is { } house)
        {
            var board = new ChatPrivateChatListElementViewModel
            {
                Guild = house, GroupName = TextOf("ChatGuildNoticeTitle"),
                UnreadCount = chatService.RoomUnread(ChatRoomType.GuildPrivate, null)
            };
            SetLast(board, chatService.LatestMessageForGuildPrivate());
            unfilteredPrivateChats.Add(board);
        }
        ShowPrivateChats();
        UpdateUnread();
        return PrivateChats;
    }

    public void FilterPrivate(ChatPrivateFilter filter)
    {
        privateFilter = filter;
        ShowPrivateChats();
        OnPropertyChanged(nameof(CanCreateGroup));
    }

    public async Task ShowCreateGroupChatAsync()
    {
        if (await popupFactory.ShowPopupOnTopAsync<ChatCreateGroupView>() is not { } view || await view.ViewModel.WaitForGroupCreationAsync() is not { } group)
            return;
        var row = CreateRow(group, isDirect: false);
        unfilteredPrivateChats.Add(row);
        ShowPrivateChats();
        OpenPrivateChat(row);
    }

    [RelayCommand]
    private void OpenPrivateChat(ChatPrivateChatListElementViewModel row)
    {
        row.UnreadCount = 0;
        if (row.Guild is not null)
            SetActiveChat(ChatRoomType.GuildPrivate);
        else if (row.DirectChat)
            SetActiveChat(ChatRoomType.DirectChat, row.GroupKey, direct: true, row.GroupName, row.IconAddress);
        else
            SetActiveChat(ChatRoomType.GroupChat, row.GroupKey, direct: false, row.GroupName, members: chatService.NumberOfUsersInGroup(row.GroupKey!));
        ShowPrivateChats();
    }

    private ChatPrivateChatListElementViewModel CreateRow(string key, bool isDirect)
    {
        var row = new ChatPrivateChatListElementViewModel
        {
            GroupKey = key,
            GroupName = chatService.NameForPrivateChat(key),
            DirectChat = isDirect,
            UnreadCount = chatService.RoomUnread(isDirect ? ChatRoomType.DirectChat : ChatRoomType.GroupChat, key),
            TypingUsers = NamesOfTyping(key),
        };
        SetLast(row, chatService.LatestMessageForGroup(key));
        return row;
    }

    private void UpdatePrivateChatListForIncomingMessage(ChatMessage message, string topic)
    {
        // A list that isn't built yet will take this from the service.
        if (PrivateChats is null)
            return;
        var key = chatService.PrivateKeyForMessage(message);
        ChatPrivateChatListElementViewModel? row;
        if (key is not null)
        {
            row = unfilteredPrivateChats.Find(x => x.GroupKey == key);
            if (row is null)
            {
                unfilteredPrivateChats.Add(row = CreateRow(key, isDirect: message.GroupKey is null));
                if (row.DirectChat)
                    SetDirectChatIconForChatListElementAsync(row).Forget();
            }
            // The other player may have a new picture.
            if (row.DirectChat && message.Source == key)
                row.DirectChatIcon = message.Favorite;
            row.UnreadCount = key == activePrivateChatId || message.Source == Uid ? 0 : chatService.RoomUnread(ChatRoomType.DirectChat, key);
        }
        else
        {
            row = topic == chatService.TopicForType(ChatRoomType.GuildPrivate) ? unfilteredPrivateChats.Find(static x => x.Guild is not null) : null;
            if (row is null)
                return;
            row.UnreadCount = activeChatType == ChatRoomType.GuildPrivate ? 0 : chatService.RoomUnread(ChatRoomType.GuildPrivate, null);
        }
        SetLast(row, message);
        ShowPrivateChats();
    }

    private void SetLast(ChatPrivateChatListElementViewModel row, ChatMessage? message) =>
        (row.LastMessage, row.LastMessagePreview) = (message, message?.StickerID > 0 ? TextOf("ChatPreviewMessageSticker") : message?.ChatBody);

    private async Task SetDirectChatIconForChatListElementAsync(ChatPrivateChatListElementViewModel row)
    {
        row.DirectChatIcon = await chatService.IconForDirectChatAsync(row.GroupKey!);
        ShowPrivateChats();
    }

    private void ShowPrivateChats() => PrivateChats = new([.. unfilteredPrivateChats
        .Where(x => privateFilter == ChatPrivateFilter.None || x.DirectChat == (privateFilter == ChatPrivateFilter.Direct))
        .OrderByDescending(static x => x.Guild is not null).ThenByDescending(static x => x.Utx)]);
}
