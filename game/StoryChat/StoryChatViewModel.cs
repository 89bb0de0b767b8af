using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The list of story chats and the open one.</summary>
public sealed partial class StoryChatViewModel(
    StoryChatService storyChatService, CharacterService characterService, StoryEventService stories, PlayerSave save,
    IPopupFactory popups, IAudioManager audioManager, IInputService input, StoryChatTexts texts)
    : StoryChatScreenViewModel(stories, save, popups, audioManager, input, texts), IStoryChatListener
{
    private string? currentSort;

    /// <summary>Whether there is progress that the server doesn't know yet.</summary>
    private bool activeChatDirty;

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(IsEmpty))]
    private List<StoryChatListElementViewModel> privateChats = [];
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasSeveralHouses))] private List<StoryChatTabViewModel> tabs = [];
    [ObservableProperty] private bool activeChatMilestoneClaimable;
    [ObservableProperty] private int activeAffinityLevel;

    /// <summary>The first tab shows the characters of all houses.</summary>
    public bool HasSeveralHouses => Tabs.Count > 2;

    public bool IsEmpty => PrivateChats.Count == 0;

    /// <summary>Whether the open chat goes on by itself, unless the player has to answer.</summary>
    public bool IsSomebodyWriting =>
        ActiveChatData is { } chat && storyChatService.CanProgressChat(chat.Name) && Thread.Messages is not [.., { IsAwaited: true }];

    /// <param name="chatName">The chat to open at once, if it is unlocked.</param>
    public void Initialize(string? chatName)
    {
        storyChatService.RegisterListener(this);
        RefreshList();
        if (PrivateChats.Find(x => x.Data.Name == chatName) is { } row)
            OpenChat(row);
    }

    public override void OnReturned()
    {
        base.OnReturned();
        RefreshList();
    }

    public override void OnExited()
    {
        base.OnExited();
        storyChatService.UnregisterListener(this);
        SyncActiveChat();
        if (!storyChatService.GetAllUnlockedChats().Exists(x => storyChatService.ChatHasWaitingMessage(x.Name)))
            SendMessage(new NotificationBubbleViewedMessage(NotificationFlags.PersonalStory));
    }

    [RelayCommand]
    public void OpenChat(StoryChatListElementViewModel row)
    {
        var name = row.Data.Name;
        var canProgress = storyChatService.CanProgressChat(name);
        Open(row.Data, storyChatService.GetProgressForChat(name), canProgress);
        ShowAffinity();
        if (!canProgress || storyChatService.GetCurrentEntryForChat(name) is not { } entry)
            return;
        if (entry.Type == StoryChatEntryType.Choice)
            Show(entry);
        if (StoryChatTiming.EndsWhenSeen(entry) && !StoryChatTiming.CanAutoProgressEntry(entry))
            storyChatService.ManualProgressChat(name).Forget();
    }

    /// <summary>Null shows the chats of all houses.</summary>
    [RelayCommand]
    public void FilterChats(string? dorm)
    {
        currentSort = string.IsNullOrEmpty(dorm) ? null : dorm;
        RefreshList();
    }

    public override void PickChoice(int choice) => HandleChoicePickAsync(choice).Forget();

    /// <returns>False when no chat is open.</returns>
    public bool TryCloseChat()
    {
        if (!IsChatOpen)
            return false;
        SyncActiveChat();
        Voice.Stop();
        (ActiveChatData, DisplayedMemberCount) = (null, null);
        RefreshList();
        return true;
    }

    public async Task NotifyMoveNextForChat(StoryChatEntry entry, string chatName)
    {
        RefreshList();
        if (chatName != ActiveChatData?.Name)
            return;
        Show(entry);
        if (StoryChatTiming.EndsWhenSeen(entry) && !StoryChatTiming.CanAutoProgressEntry(entry))
            await storyChatService.ManualProgressChat(chatName);
    }

    public void NotifyEntryEndForChat(StoryChatEntry ended, string chatName)
    {
        RefreshList();
        if (chatName != ActiveChatData?.Name)
            return;
        activeChatDirty = true;
        Thread.End(ended);
    }

    public void NotifyChoiceMadeForChat(StoryChatEntry entry, string chatName, int choice)
    {
        if (chatName == ActiveChatData?.Name)
            TellChoice(choice);
    }

    public void NotifyChapterStarted(string chatName)
    {
        if (chatName == ActiveChatData?.Name)
            Thread.BeginChapter(storyChatService.GetProgressForChat(chatName).Chapter);
    }

    /// <summary>The service saves each chapter's end itself.</summary>
    public void NotifyChapterFinished(string chatName)
    {
        RefreshList();
        if (chatName != ActiveChatData?.Name)
            return;
        activeChatDirty = false;
        EndChapter();
    }

    /// <summary>Saved at once: nobody who closes the game now has to watch it again.</summary>
    protected override void OnWatched(StoryChatEntry entry)
    {
        if (ActiveChatData is not { } chat || storyChatService.GetCurrentEntryForChat(chat.Name) != entry)
            return;
        storyChatService.ManualProgressChat(chat.Name).Forget();
        SyncActiveChat();
    }

    /// <summary>After a refusal the screen closes. The question waits there.</summary>
    private async Task HandleChoicePickAsync(int choice)
    {
        if (ActiveChatData is { } chat && !await storyChatService.MakeChoiceForChat(chat.Name, choice)
            && Popups.FindTopPopup<StoryChatView>(x => x.ViewModel == this) is { } screen)
        {
            await Popups.CloseThisPopupAsync(screen);
        }
    }

    private void SyncActiveChat()
    {
        if (activeChatDirty && ActiveChatData is { } chat)
            storyChatService.SyncProgressForChat(chat.Name).Forget();
        activeChatDirty = false;
    }

    private void RefreshList()
    {
        var chats = storyChatService.GetAllUnlockedChats();
        PrivateChats = [.. chats.Where(x => currentSort is null || StoryChatService.DormOf(x) == currentSort)
            .Select(x => StoryChatListElementViewModel.Of(x, storyChatService, characterService, Texts))];
        var dorms = chats.Select(StoryChatService.DormOf).OfType<string>().Distinct();
        Tabs = [new(null, 0, currentSort is null),
            .. dorms.Select(x => new StoryChatTabViewModel(x, storyChatService.UnreadCountForDorm(x), x == currentSort))];
        ShowAffinity();
    }

    private void ShowAffinity()
    {
        if (ActiveChatData?.Character is not { } character)
            return;
        ActiveChatMilestoneClaimable = characterService.IsAnyAffinityRewardClaimable(character);
        ActiveAffinityLevel = characterService.AffinityLevelForCharacter(character);
    }
}
