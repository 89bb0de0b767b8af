using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Playback. Each chat has at most one loop: it waits, shows a line, and ends where the player has to read, listen or answer. Doing so
/// moves the chat on and starts the loop again; after every wait the loop checks whether the chat is still at the same line.
/// </summary>
public sealed partial class StoryChatService
{
    private readonly HashSet<string> storyChatAutoProgressionLocks = [];
    private readonly HashSet<string> receivedWatchedStories = [];
    private bool gotAffinityData;
    private bool gotEventData;
    private bool hasPoked;

    /// <summary>Moves on from the line shown, which the player has read, watched or heard.</summary>
    public async Task ManualProgressChat(string chatName)
    {
        if (GetCurrentEntryForChat(chatName) is not { } entry)
            return;
        NotifyEntryEnd(entry, chatName);
        await ProgressChat(chatName);
        StartAutoProgression(chatName, blockDropDownNoti: false, isShown: false);
    }

    /// <summary>Sends the answer to the server before it takes effect.</summary>
    /// <returns>False when the server refuses; the chat then stays at the choice.</returns>
    public async Task<bool> MakeChoiceForChat(string chatName, int choice)
    {
        var progress = GetProgressForChat(chatName);
        if (GetCurrentEntryForChat(chatName) is not { Type: StoryChatEntryType.Choice } entry)
            return false;

        // The server keeps the place after the answer, where the next start continues.
        var (answered, chapter, at) = (progress.Copy(), progress.Chapter, progress.ChapterProgress);
        Record(answered);
        answered.Advance(GetChat(chatName));
        await SendUnsavedAsync(except: chatName);
        if (!await SendAsync(chatName, answered))
            return false;
        if (GetCurrentEntryForChat(chatName) != entry)
            return true;

        Record(progress);
        listeners.ToList().ForEach(x => x.NotifyChoiceMadeForChat(entry, chatName, choice));
        await ManualProgressChat(chatName);
        return true;

        void Record(StoryChatProgress into)
        {
            into.ChoicesMade ??= [];
            if (!into.ChoicesMade.TryGetValue(chapter, out var made))
                into.ChoicesMade[chapter] = made = [];
            made[at] = choice;
        }
    }

    private void ReceiveStoryProgressionData(GameResponse response)
    {
        if (storyChatProgression is not null || response.Incidentals.CharacterStory?.StoryProgress is not { } told)
            return;
        storyChatProgression = told;
        PokeAllChats();
    }

    private void ReceiveCharacterData(GameResponse response)
    {
        if (response.Incidentals.Ownership?.CharacterAffinity is null)
            return;
        gotAffinityData = true;
        PokeAllChats();
    }

    private void ReceiveEventData(EventsServiceResponse state)
    {
        var count = receivedWatchedStories.Count;
        receivedWatchedStories.UnionWith(state.StoriesWatched.Values.SelectMany(static x => x));
        if (receivedWatchedStories.Count == count)
            return;
        gotEventData = true;
        PokeAllChats();
    }

    /// <summary>Starts all chats that can continue. Messages that already waited at the last start raise no toast.</summary>
    private void PokeAllChats()
    {
        if (storyChatData is null || storyChatProgression is null || !gotAffinityData || !gotEventData)
            return;
        foreach (var chat in Chats)
            StartAutoProgression(chat.Name, blockDropDownNoti: !hasPoked, isShown: true);
        hasPoked = true;
    }

    private void StartAutoProgression(string chatName, bool blockDropDownNoti, bool isShown)
    {
        if (storyChatAutoProgressionLocks.Add(chatName))
            AutoProgressChatToNextInput(chatName, blockDropDownNoti, isShown ? GetCurrentEntryForChat(chatName) : null).Forget();
    }

    /// <param name="shown">The line that has already been shown.</param>
    private async Task AutoProgressChatToNextInput(string chatName, bool blockDropDownNoti, StoryChatEntry? shown)
    {
        var hasMoved = false;
        try
        {
            while (CanProgressChat(chatName) && GetCurrentEntryForChat(chatName) is { } entry)
            {
                if (entry != shown)
                {
                    await PauseAsync(StoryChatTiming.SecondsBefore(entry));
                    if (GetCurrentEntryForChat(chatName) != entry)
                        continue;
                    (shown, hasMoved) = (entry, true);
                    await NotifyProgress(entry, chatName, blockDropDownNoti);
                    continue;
                }
                if (!StoryChatTiming.CanAutoProgressEntry(entry))
                {
                    messenger.Send(new NotificationBubbleMessage(NotificationFlags.PersonalStory));
                    break;
                }
                await PauseAsync(StoryChatTiming.SecondsAfter(entry));
                if (GetCurrentEntryForChat(chatName) != entry)
                    continue;
                NotifyEntryEnd(entry, chatName);
                await ProgressChat(chatName);
            }
        }
        finally
        {
            storyChatAutoProgressionLocks.Remove(chatName);
            Moved?.Invoke();
        }
        // Saves the place, in case the player closes the game now.
        if (hasMoved && CanProgressChat(chatName))
            await SyncProgressForChat(chatName);
    }

    /// <summary>Waits at least one frame, so that a script with a loop can't block the game.</summary>
    private async Task PauseAsync(float seconds)
    {
        var until = host.Time.Seconds + seconds;
        await Wait.NextFrame();
        await Wait.Until(() => host.Time.Seconds >= until, host.ExitToken);
    }

    private async Task ProgressChat(string chatName)
    {
        var progress = GetProgressForChat(chatName);
        if (!CanProgressChat(chatName))
            return;
        var chapter = progress.Chapter;
        progress.Advance(GetChat(chatName));
        if (progress.Chapter == chapter)
            return;

        // A finished chapter may unlock other chats.
        foreach (var chat in Chats.Where(x => x.Name != chatName))
            StartAutoProgression(chat.Name, blockDropDownNoti: false, isShown: true);
        listeners.ToList().ForEach(x => x.NotifyChapterFinished(chatName));
        await SyncProgressForChat(chatName);
    }

    private void NotifyEntryEnd(StoryChatEntry entry, string chatName) => listeners.ToList().ForEach(x => x.NotifyEntryEndForChat(entry, chatName));

    private async Task NotifyProgress(StoryChatEntry entry, string chatName, bool blockDropDownNoti)
    {
        if (listeners.Count == 0 && !blockDropDownNoti)
            ShowToast(entry, GetChat(chatName));
        if (GetProgressForChat(chatName).ChapterProgress == 0)
            listeners.ToList().ForEach(x => x.NotifyChapterStarted(chatName));
        foreach (var listener in listeners.ToArray())
            await listener.NotifyMoveNextForChat(entry, chatName);
    }

    private void ShowToast(StoryChatEntry entry, StoryChatData chat)
    {
        var text = entry.Type switch
        {
            StoryChatEntryType.Message when !texts.IsHidden(chat, entry) => texts.Find(chat, entry.KeyName),
            StoryChatEntryType.Sound or StoryChatEntryType.Video or StoryChatEntryType.Image or StoryChatEntryType.Location
                or StoryChatEntryType.Delete or StoryChatEntryType.Sticker =>
                localization.GetLocalizedString($"StoryChatNoti{entry.Type}", "UI"),
            _ => null,
        };
        if (entry.CharacterKeyName is { } sender && text is not null)
            messenger.Send(new StoryChatMessageNotificationMessage(texts.Get(chat, sender), text, chat.Name));
    }
}
