using Brindle;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public enum ChatPrivateFilter
{
    None,
    Group,
    Direct,
}

/// <summary>A row in the list of private chats.</summary>
public sealed class ChatPrivateChatListElementViewModel
{
    public ChatMessage? LastMessage { get; set; }
    public string GroupName { get; set; } = "";

    /// <summary>Key of the group or user id of the other player; null for the house's notice board.</summary>
    public string? GroupKey { get; set; }
    public int UnreadCount { get; set; }
    public string? TypingUsers { get; set; }
    public bool DirectChat { get; set; }
    public string? DirectChatIcon { get; set; }
    public string? LastMessagePreview { get; set; }

    /// <summary>Set only for the house's notice board.</summary>
    public GuildIncidental? Guild { get; set; }

    /// <summary>The row has room for one line.</summary>
    public string? PreviewLine => LastMessagePreview?.ReplaceLineEndings(" ");

    public bool HasUnread => UnreadCount > 0;
    public bool IsTyping => TypingUsers is not null;
    public bool HasMessage => LastMessage is not null;
    public long Utx => LastMessage?.Utx ?? 0;
    public string IconAddress => Guild?.IconAddress ?? $"Thumbnails/{DirectChatIcon ?? LastWriter ?? Constants.DEFAULT_FAVORITE}.png[Square]";

    /// <summary>In a talk of two, only the other player's picture may stand for it.</summary>
    private string? LastWriter => DirectChat && LastMessage?.Source != GroupKey ? null : LastMessage?.Favorite;
}

public sealed class ChatPrivateChatListElement : ListElementT<ChatPrivateChatListElementViewModel>
{
    [Authored] private PropertyBindingReference<IRelayCommand<ChatPrivateChatListElementViewModel>> m_SelectCommand = new("");
    [Authored] private Graphic backgroundImage = null!;

    public override void OnUpdated()
    {
        base.OnUpdated();
        backgroundImage.Color = ChatRowShade.Of(Index);
    }

    [Wired]
    public void SelectCommand()
    {
        if (Item is { } talk)
            m_SelectCommand.GetValueNoBinding(this)?.Execute(talk);
    }
}

[DefaultListElement(typeof(ChatPrivateChatListElement))]
public sealed class ChatPrivateChatContentProvider : ListContentProviderAsync<ChatPrivateChatListElementViewModel>;
