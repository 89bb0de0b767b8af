namespace Duskmere;

/// <summary>A scripted messenger conversation with one story character or a group.</summary>
public sealed class StoryChatData
{
    public string Name { get; set; } = null!;

    /// <summary>Affinity with this character opens the chapters.</summary>
    public string? Character { get; set; }

    public List<StoryChatChapter>? Chapters { get; set; }
    public string LocalizationTable { get; set; } = null!;
    public string CharacterKeyName { get; set; } = null!;
    public bool GroupChat { get; set; }
    public string? GroupNameKey { get; set; }
    public int? MemberCount { get; set; }

    /// <summary>Whether somebody writes who gives no name, and so has no affinity, gift or profile to show.</summary>
    public bool IsAnonymous => Character != CharacterKeyName;

    public string CharacterIconAddress => CharacterKeyName + "ChatIcon";

    /// <summary>The first chapter decides whether the chat can be opened at all.</summary>
    public bool IsUnlocked(int affinityLevel, IReadOnlyDictionary<string, StoryChatProgress> progresses, Predicate<string> hasWatched) =>
        Chapters is [var first, ..] && first.IsOpen(affinityLevel, progresses, hasWatched);
}
