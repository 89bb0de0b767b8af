/*
 * Turns chats into rows for the list, and hands taps on rows and tabs to commands found on a
 * parent. A row is a snapshot: Of reads progress, unread state and affinity once, so a change
 * needs a new row. For the preview it replays the chat's progress in a thread of its own and takes
 * the last real line from it. The content providers pair each model with the element that shows
 * it.
 */
using Brindle;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A chat in the list, with its latest line.</summary>
public sealed class StoryChatListElementViewModel
{
    public required StoryChatData Data { get; init; }
    public required string LocalizedName { get; init; }

    /// <summary>The latest message, when it is a text.</summary>
    public string? LocalizedMessagePreview { get; init; }

    /// <summary>Key that names the latest message, when it isn't a text.</summary>
    public string? MessagePreviewKey { get; init; }
    public bool HasPreviewKey => MessagePreviewKey is not null;
    public bool MilestoneClaimable { get; init; }
    public bool HasUnread { get; init; }
    public int AffinityLevel { get; init; }
    public string IconAddress => Data.CharacterIconAddress;

    public static StoryChatListElementViewModel Of(StoryChatData chat, StoryChatService chats, CharacterService people, StoryChatTexts texts)
    {
        // Null when the chat has shown nothing yet; then both previews stay null.
        var latest = FindLatest(chat, chats, texts);
        // At most one preview is set. A text loses its line breaks, so "Hi\r\nyou" becomes "Hi
        // you"; "\r\n" comes first among the separators so that it gives one space, not two. A
        // sticker gives the key "UI/StoryChatListSticker". Types in neither case leave both null.
        return new()
        {
            Data = chat,
            LocalizedName = texts.TitleOf(chat),
            LocalizedMessagePreview = latest is { Type: StoryChatEntryType.Message, KeyName: { } key }
                ? string.Join(' ', texts.Get(chat, key).Split(["\r\n", "\r", "\n"], StringSplitOptions.None)) : null,
            MessagePreviewKey = latest?.Type is StoryChatEntryType.Typing or StoryChatEntryType.Sound or StoryChatEntryType.Video or StoryChatEntryType.Image
                or StoryChatEntryType.Location or StoryChatEntryType.Delete or StoryChatEntryType.Sticker
                ? $"UI/StoryChatList{latest.Type}" : null,
            MilestoneClaimable = !chat.IsAnonymous && people.IsAnyAffinityRewardClaimable(chat.Character!),
            HasUnread = chats.ChatHasWaitingMessage(chat.Name),
            AffinityLevel = people.AffinityLevelForCharacter(chat.Character!),
        };
    }

    /// <summary>Answers may lead to different last lines; this finds the one that was shown.</summary>
    private static StoryChatEntry? FindLatest(StoryChatData chat, StoryChatService chats, StoryChatTexts texts)
    {
        var progress = chats.GetProgressForChat(chat.Name);
        var thread = new StoryChatThread(texts);
        thread.Open(chat);
        // Begins one chapter before the current one, so that the previous chapter's last line can
        // serve while the current chapter has none. In chapter 0 the argument is -1.
        thread.Replay(progress, chats.CanProgressChat(chat.Name), from: progress.Chapter - 1);
        // Start and End only mark the borders of a chapter, so the search from the end passes over
        // them.
        return thread.Messages.LastOrDefault(static x => x.Entry.Type is not (StoryChatEntryType.Start or StoryChatEntryType.End))?.Entry;
    }
}

/// <summary>A tab that shows the characters of one house; without a name, all of them.</summary>
public sealed record StoryChatTabViewModel(string? Dorm, int UnreadCount, bool IsChosen)
{
    public bool HasUnread => UnreadCount > 0;
    public bool IsAll => Dorm is null;
    /// <summary>
    /// The tab for all characters has no house, and therefore no icon.
    /// </summary>
    public string? IconAddress => Dorm is null ? null : ModelIconExtensions.GuildIconAddress(Dorm);
}

public sealed class StoryChatListElement : ListElementT<StoryChatListElementViewModel>
{
    [Authored] private PropertyBindingReference<IRelayCommand<StoryChatListElementViewModel>> m_SelectCommand = new("OpenChatCommand, Source: Parents");
    [Authored] private PropertyBindingReference<IRelayCommand<string>> m_ShowProfileCommand = new("ShowProfileCommand, Source: Parents");
    [Authored] private Graphic backgroundImage = null!;

    public override void OnUpdated()
    {
        base.OnUpdated();
        // The shade depends on the row's place and not on its chat, so it is set again whenever
        // the element is updated.
        backgroundImage.Color = ChatRowShade.Of(Index);
    }

    /// <summary>
    /// The command is looked up at the tap; when no parent has it, nothing happens.
    /// </summary>
    [Wired]
    public void SelectCommand() => m_SelectCommand.GetValueNoBinding(this)?.Execute(Item);

    /// <summary>For somebody without a profile, the chat.</summary>
    [Wired]
    public void ShowProfileCommand()
    {
        // The pattern is false for a null Item too, so an element without an item takes the other
        // branch and passes null as the character.
        if (Item is { Data.IsAnonymous: true })
            SelectCommand();
        else
            m_ShowProfileCommand.GetValueNoBinding(this)?.Execute(Item?.Data.Character);
    }
}

[DefaultListElement(typeof(StoryChatListElement))]
public sealed class StoryChatListContentProvider : ListModelContentProvider<StoryChatListElementViewModel>;

public sealed class StoryChatTabView : ListElementT<StoryChatTabViewModel>
{
    [Authored] private PropertyBindingReference<IRelayCommand<string>> m_FilterCommand = new("FilterChatsCommand, Source: Parents");

    /// <summary>
    /// The tab for all passes null, so the filter command has to take null as "every house".
    /// </summary>
    [Wired]
    public void Choose() => m_FilterCommand.GetValueNoBinding(this)?.Execute(Item?.Dorm);
}

[DefaultListElement(typeof(StoryChatTabView))]
public sealed class StoryChatTabContentProvider : ListModelContentProvider<StoryChatTabViewModel>;

public sealed class StoryChatGroupIconListElement : ListElementT<StoryChatGroupIconViewModel>;

[DefaultListElement(typeof(StoryChatGroupIconListElement))]
public sealed class StoryChatGroupIconContentProvider : ListModelContentProvider<StoryChatGroupIconViewModel>;
