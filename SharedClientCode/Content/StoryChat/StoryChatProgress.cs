namespace Duskmere;

public sealed class StoryChatProgress
{
    /// <summary>Index of the current chapter; their count when all have been read.</summary>
    public int Chapter { get; set; }

    /// <summary>Index of the current entry.</summary>
    public int ChapterProgress { get; set; }

    /// <summary>Chapter, then entry, to the index of the choice.</summary>
    public Dictionary<int, Dictionary<int, int>>? ChoicesMade { get; set; }

    /// <summary>Whether the chat has such a place, and such choices on the way there.</summary>
    public bool Fits(StoryChatData chat)
    {
        var chapters = chat.Chapters ?? [];
        return Chapter >= 0 && Chapter <= chapters.Count && ChapterProgress >= 0
            && ChapterProgress < Math.Max(1, chapters.ElementAtOrDefault(Chapter)?.Entries?.Count ?? 0)
            && (ChoicesMade ?? [])
                .All(x => x.Key <= Chapter && x.Value is not null && x.Value.All(y => y.Value >= 0 && y.Value < EntryAt(x.Key, y.Key)?.Choices?.Count));

        StoryChatEntry? EntryAt(int chapter, int entry) => chapters.ElementAtOrDefault(chapter)?.Entries?.ElementAtOrDefault(entry);
    }

    /// <summary>The same place, with choices of its own.</summary>
    public StoryChatProgress Copy() => new()
    {
        Chapter = Chapter,
        ChapterProgress = ChapterProgress,
        ChoicesMade = ChoicesMade?.ToDictionary(static x => x.Key, static x => new Dictionary<int, int>(x.Value)),
    };

    /// <summary>Goes on to the next entry, or to the next chapter after the last. A choice must have been made before.</summary>
    public void Advance(StoryChatData chat)
    {
        if (chat.Chapters == null || Chapter >= chat.Chapters.Count) return;

        var entries = chat.Chapters[Chapter].Entries ?? [];
        var next = ChapterProgress < entries.Count ? After(entries[ChapterProgress]) : entries.Count;
        if (next < entries.Count)
        {
            ChapterProgress = next;
            return;
        }

        Chapter++;
        ChapterProgress = 0;
    }

    private int After(StoryChatEntry entry)
    {
        if (entry is { Type: StoryChatEntryType.Choice, Choices.Count: > 1 })
            return entry.ChoicesJumpToEntry is { } jumps ? jumps[ChoiceMade()] : ChapterProgress + 1;

        return entry.JumpToEntry != 0 ? entry.JumpToEntry : ChapterProgress + 1;
    }

    private int ChoiceMade() =>
        ChoicesMade != null && ChoicesMade.TryGetValue(Chapter, out var choices) && choices.TryGetValue(ChapterProgress, out var choice)
            ? choice
            : throw new InvalidOperationException($"No choice was made at entry {ChapterProgress} of chapter {Chapter}.");
}
