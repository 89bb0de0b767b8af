namespace Duskmere;

public sealed class StoryChatProgress
{
    /// <summary>The number of chapters once the chat is finished.</summary>
    public int Chapter { get; set; }

    /// <summary>Index of the current entry.</summary>
    public int ChapterProgress { get; set; }

    /// <summary>Chapter, then entry, to the index of the choice.</summary>
    public Dictionary<int, Dictionary<int, int>>? ChoicesMade { get; set; }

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
