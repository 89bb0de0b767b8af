using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// The characters' phone messages: which chats are unlocked, how far each one is, and which wait for the player.
/// </summary>
[GameEntryPointInitializeAfter(typeof(JsonInvalidationService))]
[GameService]
public sealed partial class StoryChatService : IGameEntryPointInitializerAsync, IDisposable
{
    private const string File = "StoryChat.json";

    private readonly NetworkService networkService;
    private readonly JsonInvalidationService content;
    private readonly CharacterService characterService;
    private readonly IncidentalService incidentalService;
    private readonly EventsService eventsService;
    private readonly IMessenger messenger;
    private readonly StoryChatTexts texts;
    private readonly ILocalization localization;
    private readonly List<IStoryChatListener> listeners = [];

    /// <summary>Chats whose progress the server doesn't have yet.</summary>
    private readonly HashSet<string> unsaved = [];
    private readonly Host host = Host.Current;
    private Dictionary<string, StoryChatData>? storyChatData;

    /// <summary>Progress by chat; null until the server has sent it. From then on the game's own copy is the newest.</summary>
    private Dictionary<string, StoryChatProgress>? storyChatProgression;

    public StoryChatService(
        NetworkService networkService, JsonInvalidationService content, CharacterService characterService, IncidentalService incidentalService,
        EventsService eventsService, IMessenger messenger, ILocalization localization, StoryChatTexts texts)
    {
        (this.networkService, this.content, this.characterService, this.incidentalService) = (networkService, content, characterService, incidentalService);
        (this.eventsService, this.messenger, this.localization, this.texts) = (eventsService, messenger, localization, texts);
        incidentalService.RegisterListener(ReceiveStoryProgressionData);
        incidentalService.RegisterListener(ReceiveCharacterData);
        eventsService.AddListener(ReceiveEventData);
    }

    /// <summary>Raised when a chat has moved on, which may change how many wait for the player.</summary>
    public event Action? Moved;

    /// <summary>Unlocked chats that belong to a character, in the order of the file.</summary>
    private IEnumerable<StoryChatData> Chats => (storyChatData ?? []).Values.Where(static x => x.Character is not null);

    private IReadOnlyDictionary<string, StoryChatProgress> Progresses => storyChatProgression ?? [];

    public async Task InitializeOnEntryAsync(CancellationToken cancel)
    {
        storyChatData = await content.GetValidatedJson<Dictionary<string, StoryChatData>>(File) ?? throw new IOException($"Failed to fetch {File}");
        PokeAllChats();
    }

    public void Dispose()
    {
        incidentalService.UnregisterListener(ReceiveStoryProgressionData);
        incidentalService.UnregisterListener(ReceiveCharacterData);
        eventsService.RemoveListener(ReceiveEventData);
    }

    public void RegisterListener(IStoryChatListener listener)
    {
        if (!listeners.Contains(listener))
            listeners.Add(listener);
    }

    public void UnregisterListener(IStoryChatListener listener) => listeners.Remove(listener);

    public StoryChatData GetChat(string chatName) =>
        storyChatData?.GetValueOrDefault(chatName) ?? throw new KeyNotFoundException($"{File} has no chat \"{chatName}\".");

    public List<StoryChatData> GetChatsForCharacter(string character) => [.. Chats.Where(x => x.Character == character)];

    public List<StoryChatData> GetAllUnlockedChats() => [.. Chats.Where(IsUnlocked)];

    public bool HasUnlockedChat(string character) => Chats.Any(x => x.Character == character && !x.IsAnonymous && IsUnlocked(x));

    public bool HasUnlockedAnyChat() => Chats.Any(IsUnlocked);

    /// <summary>The chat's progress, always the same object.</summary>
    public StoryChatProgress GetProgressForChat(string chatName)
    {
        var progress = Progresses.GetValueOrDefault(chatName) ?? new();
        progress.ChoicesMade ??= [];
        storyChatProgression?.TryAdd(chatName, progress);
        return progress;
    }

    /// <summary>Whether the chat has an unlocked chapter left.</summary>
    public bool CanProgressChat(string chatName)
    {
        var chat = GetChat(chatName);
        return chat.Chapters?.ElementAtOrDefault(GetProgressForChat(chatName).Chapter) is { } chapter && IsOpen(chat, chapter);
    }

    public StoryChatEntry? GetCurrentEntryForChat(string chatName, int offset = 0) => GetCurrentEntryForChat(chatName, GetProgressForChat(chatName), offset);

    public StoryChatEntry? GetCurrentEntryForChat(string chatName, StoryChatProgress? progress, int offset)
    {
        var chapters = GetChat(chatName).Chapters ?? [];
        if (progress is null)
            return chapters.FirstOrDefault()?.Entries?.FirstOrDefault();
        var at = progress.ChapterProgress + offset;
        return at < 0 ? null : chapters.ElementAtOrDefault(progress.Chapter)?.Entries?.ElementAtOrDefault(at);
    }

    /// <summary>Whether the chat waits for the player.</summary>
    public bool ChatHasWaitingMessage(string chatName)
    {
        if (!CanProgressChat(chatName) || GetCurrentEntryForChat(chatName) is not { } entry || StoryChatTiming.CanAutoProgressEntry(entry))
            return false;
        return entry.CharacterKeyName is not null || entry.Type is StoryChatEntryType.Choice or StoryChatEntryType.Location;
    }

    /// <summary>The number of chats that wait for the player.</summary>
    public int CountWaiting() => GetAllUnlockedChats().Count(x => ChatHasWaitingMessage(x.Name));

    public int UnreadCountForDorm(string dorm) => GetAllUnlockedChats().Count(x => DormOf(x) == dorm && ChatHasWaitingMessage(x.Name));

    public static string? DormOf(StoryChatData chat) => chat.Character is { } character ? Constants.MobShortNameToTeam.GetValueOrDefault(character) : null;

    /// <summary>Replaces a chapter's answers after a replay; null leaves them as they were.</summary>
    public async Task OverwriteChoicesForChat(string chatName, int chapter, Dictionary<int, int>? choices)
    {
        if (choices is null)
            return;
        var made = GetProgressForChat(chatName).ChoicesMade!;
        var before = made.GetValueOrDefault(chapter);
        made[chapter] = choices;
        await SendUnsavedAsync(except: chatName);
        if (await SendAsync(chatName, GetProgressForChat(chatName)))
            return;
        if (before is null)
            made.Remove(chapter);
        else
            made[chapter] = before;
    }

    /// <summary>
    /// Sends the progress in the background; the game doesn't end before the server has it. What fails is sent again before the next answer in any chat.
    /// </summary>
    public Task SyncProgressForChat(string chatName)
    {
        var sending = SendInBackgroundAsync(chatName);
        host.Part<UnsentWork>().Watch(sending);
        return sending;
    }

    /// <summary>Shows the red dot for characters with a claimable affinity reward.</summary>
    public void SendNotificationBubble_CharacterAffinityReward()
    {
        if (!characterService.Loaded)
            return;
        messenger.ShowDot(NotificationFlags.PersonalStoryMilestoneReward,
            characterService.AllCharacters().Exists(x => characterService.IsAnyAffinityRewardClaimable(x) && HasUnlockedChat(x)));
    }

    private bool IsUnlocked(StoryChatData chat) => chat.Chapters is [var first, ..] && IsOpen(chat, first);

    private bool IsOpen(StoryChatData chat, StoryChatChapter chapter) =>
        chapter.IsOpen(characterService.AffinityLevelForCharacter(chat.Character ?? ""), Progresses, eventsService.HasWatchedStory);

    private async Task SendInBackgroundAsync(string chatName)
    {
        if (!await SendAsync(chatName, GetProgressForChat(chatName), ResponseHandling.None))
            unsaved.Add(chatName);
    }

    private async Task<bool> SendAsync(
        string chatName, StoryChatProgress progress, ResponseHandling handling = ResponseHandling.BlockInput | ResponseHandling.ShowError) =>
        await FetchAsync(chatName, progress, handling) is { IsErroredOrMaintenance: false };

    private async Task<StoryChatResponse?> FetchAsync(string chatName, StoryChatProgress progress, ResponseHandling handling)
    {
        var response = await networkService.Do(new StoryChatRequest { Character = chatName, Progress = progress })
            .ResponseHandling(handling).FetchAsync<StoryChatResponse>();
        if (response is { IsErroredOrMaintenance: false })
            unsaved.Remove(chatName);
        return response;
    }

    /// <summary>The server refuses answers in chapters that open with another chat, until it knows how far that one is.</summary>
    private async Task SendUnsavedAsync(string? except)
    {
        int left;
        do
        {
            left = unsaved.Count;
            foreach (var chat in unsaved.Where(x => x != except).ToArray())
            {
                // Without an answer the others would only make the player wait longer.
                if (await FetchAsync(chat, GetProgressForChat(chat), ResponseHandling.BlockInput) is not { } response
                    || response is { IsErroredOrMaintenance: true, ExpectedErrorKey: null })
                {
                    return;
                }
            }
        }
        while (unsaved.Count < left);
    }
}
