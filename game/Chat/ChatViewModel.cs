using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The room that is open, and what the others bring meanwhile.</summary>
public sealed partial class ChatViewModel(
    ChatService chatService, INetworkService networkService, PlayerProfile player, PlayerSave save, OwnedThings owned, HouseMembership membership, IPopupFactory popupFactory,
    ILocalization localization, ShardService shardService, TimeService timeService, PopupNavigation navigation) : VisualViewModelBase, IChatListener
{
    /// <summary>More are neither kept nor shown.</summary>
    private const int MostMessages = 300;

    /// <summary>The newest first.</summary>
    [ObservableProperty] private ListModel<ChatMessageViewModel> messages = [];
    [ObservableProperty] private string chatName = "";
    [ObservableProperty] private string? chatIcon;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasMembers))] private int memberCount;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanWrite), nameof(QuietKey))] private bool readOnly;
    [ObservableProperty] private bool shardUnread;
    [ObservableProperty] private bool clusterUnread;
    [ObservableProperty] private bool guildUnread;
    [ObservableProperty] private bool privateUnread;

    /// <summary>Its topic; private talks share the player's own.</summary>
    private string? activeChat;
    private ChatRoomType activeChatType = ChatRoomType.Shard;
    private string? activePrivateChatId;
    private bool activeIsDirect;

    public event Action? RoomChanged;

    /// <summary>The player lives elsewhere, or somewhere at last.</summary>
    public event Action? HouseChanged;

    /// <summary>True for the player's own ones.</summary>
    public event Action<bool>? MessageAdded;

    public ChatRoomType ActiveChatRoomType => activeChatType;
    public ChatRoomType LastChatroomType => chatService.LastChatroomType;
    public bool CanOpenGuildChat => membership.Gid is not null;
    public bool CanOpenClusterChat => player.Cluster is not null;
    public bool HasFace => !IsOfHouse && !string.IsNullOrEmpty(ChatIcon);

    /// <summary>The house's own, which leads nowhere.</summary>
    public bool HasSign => IsOfHouse && !string.IsNullOrEmpty(ChatIcon);
    private bool IsOfHouse => activeChatType is ChatRoomType.Guild or ChatRoomType.GuildPrivate;

    /// <summary>A talk of two.</summary>
    public bool HasPartner => Partner is not null;
    private string? Partner => activeIsDirect ? activePrivateChatId : null;
    public bool HasMembers => MemberCount > 0;

    /// <summary>The private talks are listed, and none is open.</summary>
    public bool IsList => activeChatType is ChatRoomType.GroupChat or ChatRoomType.DirectChat && activePrivateChatId is null;
    public bool IsRoom => !IsList;
    public bool CanWrite => IsRoom && !ReadOnly;
    public bool CanGive => activeChatType is ChatRoomType.Guild or ChatRoomType.Shard or ChatRoomType.Cluster;
    public bool ActiveIsGuild => activeChatType == ChatRoomType.Guild;
    public bool ActiveIsCluster => activeChatType == ChatRoomType.Cluster;
    public string QuietKey => ReadOnly ? "ChatQuietBoard" : "ChatQuiet";
    public bool IsEmpty => IsRoom && Messages.Count == 0;

    private string Uid => player.Uid ?? "";
    private string ActiveKey => activePrivateChatId ?? activeChat ?? "";

    public void RegisterAsListener()
    {
        chatService.RegisterListener(this);
        chatService.BlocksChanged += FollowBlocks;
        viewMessenger.Register<ChatViewModel, HouseChangedMessage>(this, static (x, _) => x.HouseChanged?.Invoke());
    }

    public override void OnExited()
    {
        base.OnExited();
        chatService.UnregisterListener(this);
        chatService.BlocksChanged -= FollowBlocks;
    }

    public override void OnViewModelDestroyed()
    {
        ClearChatTypingSources();
        base.OnViewModelDestroyed();
    }

    public void SetActiveChat(ChatRoomType type, string? privateChatId = null, bool direct = false, string? name = null, string? icon = null, int members = 0)
    {
        (activeChatType, activePrivateChatId, activeIsDirect, activeChat) = (type, privateChatId, direct, chatService.TopicForType(type));
        chatService.LastChatroomType = type;
        ChatName = type switch
        {
            ChatRoomType.Guild => membership.Guild?.Name ?? "",
            ChatRoomType.GuildPrivate => TextOf("ChatGuildNoticeTitle"),
            ChatRoomType.Shard => TextOf("ChatShardTitle"),
            ChatRoomType.Cluster => TextOf("ChatClusterTitle"),
            _ => name ?? TextOf("Chat"),
        };
        ChatIcon = IsOfHouse ? membership.Guild?.IconAddress : icon;
        MemberCount = members;
        ReadOnly = type == ChatRoomType.GuildPrivate && membership.Role?.CanPrivateChat() != true;
        if (IsRoom)
        {
            chatService.MarkRoomAsRead(ActiveKey);
            RenderChatHistory(chatService.HistoryForType(type, privateChatId));
        }
        UpdateUnread();
        UpdateTyping();
        if (type == ChatRoomType.Guild && ChatGuildGift is null)
            UpdateGuildGiftAsync().Forget();
        foreach (var property in new[] { nameof(IsList), nameof(IsRoom), nameof(CanWrite), nameof(CanGive), nameof(ActiveIsGuild), nameof(ActiveIsCluster), nameof(IsEmpty), nameof(ShowGuildGift), nameof(CanCreateGroup), nameof(HasPartner), nameof(HasFace), nameof(HasSign) })
            OnPropertyChanged(property);
        RoomChanged?.Invoke();
    }

    /// <summary>Out of a private talk, to the list of all.</summary>
    /// <returns>False where nothing but the way out of the chat is left.</returns>
    public bool TryGoBack()
    {
        if (activePrivateChatId is null && activeChatType != ChatRoomType.GuildPrivate)
            return false;
        SetActiveChat(ChatRoomType.GroupChat);
        return true;
    }

    public async Task OpenDirectChatForUser(string uid)
    {
        var response = await networkService.Do(new UserDataRequest { IDs = [uid] }).FetchAsync<UserDataResponse>();
        if (response is { IsErroredOrMaintenance: false } && response.Incidentals.Users?.FirstOrDefault() is { } user)
            SetActiveChat(ChatRoomType.DirectChat, uid, direct: true, user.CustomName, user.IconAddress);
    }

    /// <summary>Whoever reads the restore code could take the account.</summary>
    /// <returns>Whether the field may forget it.</returns>
    public async Task<bool> SendMessage(string text)
    {
        if (player.RCode is { Length: > 0 } code && text.Contains(code, StringComparison.OrdinalIgnoreCase))
        {
            await popupFactory.ShowWarningPopupOnTopForKeyAsync("ChatRCodeWarning");
            return false;
        }
        var (type, talk) = (activeChatType, activePrivateChatId);
        if (await chatService.SendMessage(text, activeChat!, type, talk, activeIsDirect))
            return true;
        if ((type, talk) == (activeChatType, activePrivateChatId))
            return false;
        // Whoever has gone on to another room finds it here later.
        chatService.SetCachedChatInput(type, talk, text);
        return true;
    }

    public void SetCachedChatInput(string text) => chatService.SetCachedChatInput(activeChatType, activePrivateChatId, text);

    public string GetCachedChatInputForCurrentChat() => chatService.GetCachedChatInput(activeChatType, activePrivateChatId);

    public void OnChatMessage(ChatMessage message, ChatVariable? variable, string topic)
    {
        if (chatService.ShouldBlockMessage(message))
            return;
        UpdatePrivateChatListForIncomingMessage(message, topic);
        StopTyping(message.Source, chatService.PrivateKeyForMessage(message) ?? topic);
        if (variable?.GiveStonesData?.GuildMode == true)
            UpdateGuildGiftAsync().Forget();
        if (IsShown(message, topic))
        {
            chatService.MarkRoomAsRead(ActiveKey);
            Add(message, variable);
        }
        UpdateUnread();
    }

    public void OnChatVariable(ChatVariable variable, string topic)
    {
        var row = IndexOf(variable.Id);
        if (row >= 0)
            Messages[row] = Messages[row].With(variable, Uid);
        if (ChatGuildGift?.Claimable == true && variable.GiveStonesData is { GuildMode: true, Takers: { } takers } && takers.Contains(Uid))
            UpdateGuildGiftAsync().Forget();
    }

    public void OnChatHistory(ChatHistory history, string room)
    {
        // What was missed while the line was cut.
        if (IsRoom && chatService.HistoryForType(activeChatType, activePrivateChatId) is { } shown && (activePrivateChatId is not null || room == activeChat))
            RenderChatHistory(shown);
        UpdateUnread();
    }

    public void OnChatMessageSending(LocalChatMessage message, string topic)
    {
        if (IsShown(message, topic))
            Add(message, null);
    }

    public void OnChatMessageSent(LocalChatMessage localMessage, ChatMessage message, ChatVariable? variable, string topic)
    {
        UpdatePrivateChatListForIncomingMessage(message, topic);
        var row = IndexOf(localMessage.Id);
        if (row >= 0 && IndexOf(message.Id) < 0)
            Messages[row] = Describe(message, variable);
        else if (row >= 0)
            Messages.RemoveAt(row);
        else if (IsShown(message, topic))
            Add(message, variable);
    }

    public void OnChatMessageError(LocalChatMessage message, string topic)
    {
        var row = IndexOf(message.Id);
        if (row >= 0)
            Messages[row] = Messages[row] with { Status = message.Status };
    }

    public void OnChatMessageForgotten(string id)
    {
        if (IndexOf(id) is >= 0 and var row)
            Messages.RemoveAt(row);
    }

    private void FollowBlocks()
    {
        if (IsRoom)
            RenderChatHistory(chatService.HistoryForType(activeChatType, activePrivateChatId));
        InitializeAsync().Forget();
    }

    private string TextOf(string entry) => localization.GetLocalizedString(entry, "UI") ?? "";

    private bool IsShown(ChatMessage message, string topic) =>
        IsRoom && topic == activeChat && (activePrivateChatId is null || chatService.PrivateKeyForMessage(message) == activePrivateChatId);

    private int IndexOf(string id)
    {
        for (var i = 0; i < Messages.Count; i++)
        {
            if (Messages[i].Id == id)
                return i;
        }
        return -1;
    }

    private void Add(ChatMessage message, ChatVariable? variable)
    {
        if (IndexOf(message.Id) >= 0)
            return;
        Messages.Insert(0, Describe(message, variable));
        if (Messages.Count > MostMessages)
            Messages.RemoveAt(Messages.Count - 1);
        OnPropertyChanged(nameof(IsEmpty));
        MessageAdded?.Invoke(message.Source == Uid);
    }

    private void RenderChatHistory(ChatHistory? history)
    {
        var shown = (history?.Messages ?? []).Where(x => !chatService.ShouldBlockMessage(x)).Concat(chatService.LocalMessagesForTopic(ActiveKey)).OrderBy(static x => x.Utx);
        Messages = new([.. shown.Reverse().Take(MostMessages).Select(x => Describe(x, history?.Variables.GetValueOrDefault(x.Id)))]);
        ShowHouseGift();
        OnPropertyChanged(nameof(IsEmpty));
    }

    private ChatMessageViewModel Describe(ChatMessage message, ChatVariable? variable) => new(message, variable)
    {
        IsOwn = message.Source == Uid,
        UserLiked = variable?.Likes?.Contains(Uid) == true,
        UserClaimedGift = variable?.GiveStonesData?.Takers?.Contains(Uid) == true,
        ActiveChatRoom = activeChatType,
        LocalizedGuildRole = TextOf($"HouseRole{message.GuildRole}"),
        ShardName = shardService.ShardName(message.Shard),
        LocalizedBody = message.TextOfSchool(localization),
        Status = message is LocalChatMessage local ? local.Status : LocalMessageStatus.Sent,
    };

    private void UpdateUnread()
    {
        (ShardUnread, ClusterUnread, GuildUnread) = (IsUnread(ChatRoomType.Shard), IsUnread(ChatRoomType.Cluster), IsUnread(ChatRoomType.Guild));
        PrivateUnread = chatService.AnyPrivateHasUnread() || IsUnread(ChatRoomType.GuildPrivate);
    }

    private bool IsUnread(ChatRoomType type) => type != activeChatType && chatService.RoomUnread(type, null) > 0;

    /// <summary>On the map from which the player has come, or on the one at home.</summary>
    [RelayCommand]
    private async Task ShowCastle(ChatMessageViewModel message)
    {
        if (popupFactory.FindTopPopup<ICastleMap>() is { } war)
        {
            await popupFactory.ClosePopupOnTopAsync();
            war.ShowCastle(message.Castle);
        }
        else
        {
            await navigation.LeadAsync("War", [new WarArgs(null) { Castle = message.Castle }]);
        }
    }

    [RelayCommand]
    private void LikeMessage(ChatMessageViewModel message)
    {
        if (!message.CanLike || message.UserLiked || message.Message is LocalChatMessage)
            return;
        var row = IndexOf(message.Id);
        // It shows at once; the server's answer brings the same.
        var variable = message.Variable ?? new() { Id = message.Id };
        (variable.Likes ??= []).Add(Uid);
        if (row >= 0)
            Messages[row] = message with { Variable = variable, UserLiked = true };
        chatService.SendMessageLike(message.Id, activeChatType, activePrivateChatId).Forget();
    }

    [RelayCommand]
    private Task ClaimGift(ChatMessageViewModel message) => !message.CanClaimGift ? Task.CompletedTask : message.IsHouseGift ? ClaimGuildGiftAsync() : ClaimStonesAsync(message.Id);

    [RelayCommand]
    private Task Profile(ChatMessageViewModel message) =>
        message.IsSystemMessage ? Task.CompletedTask : PlayerPages.ShowAsync(message.Message.Source, player, popupFactory);

    public Task ShowPartnerAsync() => Partner is { } other ? PlayerPages.ShowAsync(other, player, popupFactory) : Task.CompletedTask;

    public Task ShowGiftViewAsync() => popupFactory.ShowPopupOnTopAsync<ChatGiftView>(activeChatType, activePrivateChatId);

    private async Task ClaimStonesAsync(string id)
    {
        var before = owned.FreeStones;
        if (await ClaimGiftAsync(id))
            await popupFactory.ShowWarningPopupOnTopForKeyAsync("ChatGiftShare", args: [owned.FreeStones - before]);
    }

    private Task<bool> ClaimGiftAsync(string id) => chatService.ClaimGiftPackage(id, activeChatType, activePrivateChatId);
}
