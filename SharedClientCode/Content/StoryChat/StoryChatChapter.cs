namespace Duskmere;

public sealed class StoryChatChapter
{
    public int RequiredAffinity { get; set; }
    public string? RequiredChat { get; set; }

    /// <summary>Index of the chapter of <see cref="RequiredChat"/> that must be over.</summary>
    public int RequiredChapterComplete { get; set; }

    public string? RequiredStoryWatched { get; set; }
    public List<StoryChatEntry>? Entries { get; set; }

    /// <param name="affinityLevel">Of the chat's own character.</param>
    public bool IsOpen(int affinityLevel, IReadOnlyDictionary<string, StoryChatProgress> progresses, Predicate<string> hasWatched) =>
        affinityLevel >= RequiredAffinity
        && (string.IsNullOrEmpty(RequiredChat) || (progresses.GetValueOrDefault(RequiredChat)?.Chapter ?? 0) > RequiredChapterComplete)
        && (string.IsNullOrEmpty(RequiredStoryWatched) || hasWatched(RequiredStoryWatched));
}
