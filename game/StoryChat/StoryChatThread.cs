using Brindle;
using Duskmere;

namespace Nightlore;

/// <param name="Read">Whether another member has read it.</param>
public sealed record StoryChatMessageViewModel(StoryChatEntry Entry, string? LocalizedBody = null, string? LocalizedCharacter = null, bool Read = false)
{
    public bool IsOwn => Entry.CharacterKeyName is null;

    /// <summary>Whether the author's name is shown, which only groups need.</summary>
    public bool IsSigned { get; init; }

    /// <summary>Whether the chat waits until the player has watched or heard it.</summary>
    public bool IsAwaited { get; init; }
}

/// <summary>The messages of the open chat, from top to bottom.</summary>
public sealed class StoryChatThread(StoryChatTexts texts)
{
    private StoryChatData chat = new();

    public ListModel<StoryChatMessageViewModel> Messages { get; } = [];

    /// <summary>Members of a group, without those who have left.</summary>
    public List<string> Members { get; private set; } = [];

    /// <summary>Number of members who have left.</summary>
    public int Left { get; private set; }

    public void Open(StoryChatData opened)
    {
        (chat, Members, Left) = (opened, StoryChatTexts.MembersOf(opened), 0);
        Messages.Clear();
    }

    /// <summary>Shows all messages up to the chat's place.</summary>
    /// <param name="canProgress">Whether the line at that place may be shown, too.</param>
    /// <param name="from">The first chapter to show.</param>
    public void Replay(StoryChatProgress progress, bool canProgress, int from = 0)
    {
        for (var chapter = Math.Max(from, 0); chapter < chat.Chapters?.Count && chapter <= progress.Chapter; chapter++)
        {
            var told = new StoryChatProgress { Chapter = chapter, ChoicesMade = progress.ChoicesMade };
            var seen = new HashSet<int>();
            while (told.Chapter == chapter && chat.Chapters[chapter].Entries?.ElementAtOrDefault(told.ChapterProgress) is { } entry)
            {
                var isHere = chapter == progress.Chapter && told.ChapterProgress == progress.ChapterProgress;
                if (isHere && !canProgress)
                    return;
                if (told.ChapterProgress == 0)
                    BeginChapter(chapter);
                Show(entry);
                if (isHere)
                    return;
                End(entry);
                if (!seen.Add(told.ChapterProgress) || !HasAnswer(told, entry))
                {
                    Engine.Log
                        .Error($"The chat {chat.Name} can't be told again from line {told.ChapterProgress} of its chapter {chapter} on: it runs in a circle, or lacks an answer.");
                    break;
                }
                told.Advance(chat);
            }
            if (chapter < progress.Chapter)
                EndChapter();
        }
    }

    public void BeginChapter(int chapter)
    {
        if (Messages is not [.., { Entry.Type: StoryChatEntryType.Start }])
            Messages.Add(new(new() { Type = StoryChatEntryType.Start }, texts.Find(chat, $"{chat.Name}{chapter}Name")));
    }

    public void EndChapter()
    {
        if (Messages is not [.., { Entry.Type: StoryChatEntryType.End }])
            Messages.Add(new(new() { Type = StoryChatEntryType.End }));
    }

    public void Show(StoryChatEntry entry)
    {
        // A chat that is opened while a line is on its way shows it at once, and hears of it again when its time has come.
        if (Messages is [.., var latest] && latest.Entry == entry)
            return;
        if (entry.Type is StoryChatEntryType.Choice or StoryChatEntryType.Read or StoryChatEntryType.Close || IsHidden(entry)
            || entry is { Type: StoryChatEntryType.Typing, CharacterKeyName: null })
        {
            return;
        }
        if (entry.Type == StoryChatEntryType.Delete)
            TakeBackLatest();
        if (entry.Type == StoryChatEntryType.Leave)
        {
            Members.Remove(entry.CharacterKeyName ?? "");
            Left++;
        }
        Remove(entry);
        Messages.Add(new(entry, Text(entry.KeyName), Text(entry.CharacterKeyName))
        {
            IsSigned = chat.GroupChat && entry.CharacterKeyName is not null,
            IsAwaited = !StoryChatTiming.CanAutoProgressEntry(entry) && !StoryChatTiming.EndsWhenSeen(entry),
        });
    }

    public void End(StoryChatEntry entry)
    {
        if (entry.Type == StoryChatEntryType.Typing)
            Remove(entry);
        if (Messages is [.., { IsAwaited: true } watched] && watched.Entry == entry)
            Messages[^1] = watched with { IsAwaited = false };
        if (entry.Type != StoryChatEntryType.Read)
            return;
        for (var i = 0; i < Messages.Count; i++)
        {
            if (Messages[i] is { IsOwn: true, Read: false, Entry.Type: not (StoryChatEntryType.Start or StoryChatEntryType.End) } own)
                Messages[i] = own with { Read = true };
        }
    }

    private static bool HasAnswer(StoryChatProgress told, StoryChatEntry entry) =>
        entry is not { Type: StoryChatEntryType.Choice, Choices.Count: > 1 }
        || told.ChoicesMade?.GetValueOrDefault(told.Chapter)?.ContainsKey(told.ChapterProgress) == true;

    /// <summary>Removes the latest message, but never the first one nor the note of another deletion.</summary>
    private void TakeBackLatest()
    {
        for (var i = Messages.Count - 1; i > 0; i--)
        {
            if (Messages[i].Entry.Type == StoryChatEntryType.Delete)
                continue;
            Messages.RemoveAt(i);
            return;
        }
    }

    private void Remove(StoryChatEntry entry)
    {
        for (var i = Messages.Count - 1; i >= 0; i--)
        {
            if (Messages[i].Entry == entry)
                Messages.RemoveAt(i);
        }
    }

    private string? Text(string? key) => string.IsNullOrEmpty(key) ? null : texts.Get(chat, key);

    /// <summary>Whether the line, or the one that is being typed, is never shown.</summary>
    private bool IsHidden(StoryChatEntry entry) => entry.Type is StoryChatEntryType.Message or StoryChatEntryType.Typing
        && texts.IsHidden(chat, chat.Chapters?.Find(x => x.Entries?.Contains(entry) == true)?.Entries?.SkipWhile(x => x != entry)
            .FirstOrDefault(static x => x.Type == StoryChatEntryType.Message));
}
