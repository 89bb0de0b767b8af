/*
 * Checks the data of chats and of neighbours' talk against the string tables and the story files,
 * and yields a readable message for each reference that leads nowhere. FindIn joins three lazy
 * sequences: chats, talk and the findings of HearingCheck. The files are thus read while the
 * result is enumerated, although the keys of the neighbours' table are fetched at the call itself.
 * Messages about misspelt names end with a hint at similar ones.
 */
using System.Text.Json.Nodes;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Finds what chats with characters and the talk of neighbours name in vain: texts, stories, entries and ways to write.</summary>
public static class ChatCheck
{
    private const string ChatFile = "data/Prd6/StoryChat.json";
    private const string TalkFile = "data/Server/Talk.json";

    /// <param name="content">The content folder.</param>
    /// <param name="textsOf">Returns the keys of a string table.</param>
    public static IEnumerable<string> FindIn(string content, Func<string, IReadOnlyCollection<string>> textsOf) =>
        FindInChats(content, textsOf).Select(static x => $"{ChatFile}: {x}")
            .Concat(FindInTalk(content, [.. textsOf(NeighbourLine.Table)]).Select(static x => $"{TalkFile}: {x}"))
            .Concat(HearingCheck.FindIn(content));

    private static IEnumerable<string> FindInChats(string content, Func<string, IReadOnlyCollection<string>> textsOf)
    {
        // A story is known by its file name without the ending, which is what chapters and
        // invitations refer to.
        string[] stories = [.. StoryFolder.FilesIn(content).Select(static x => Path.GetFileNameWithoutExtension(x))];
        foreach (var (name, chat) in ContentFile.Read<Dictionary<string, StoryChatData>>(ChatFile, SpreadFile.Read(Path.Combine(content, ChatFile))))
        {
            var texts = textsOf(chat.LocalizationTable);
            foreach (var (number, chapter) in (chat.Chapters ?? []).Index())
            {
                // A chapter without a required story, or with an empty one, is open from the start
                // as far as this check goes.
                if (chapter.RequiredStoryWatched is { Length: > 0 } watched && !stories.Contains(watched))
                    yield return $"chapter {number} of {name} opens after the story '{watched}', which doesn't exist{NearMiss.Hint(watched, stories)}";
                var entries = chapter.Entries ?? [];
                foreach (var (place, entry) in entries.Index())
                {
                    var at = $"entry {place} in chapter {number} of {name}";
                    // KeyName is looked up as a text for messages and locations only; choices are
                    // looked up for entries of every type.
                    string?[] said = entry.Type is StoryChatEntryType.Message or StoryChatEntryType.Location
                        ? [entry.KeyName, .. entry.Choices ?? []]
                        : [.. entry.Choices ?? []];
                    // The name of the character is a text of the same table. Null and empty keys
                    // are passed over.
                    foreach (var text in said.Append(entry.CharacterKeyName).OfType<string>().Where(x => x.Length > 0 && !texts.Contains(x)))
                        yield return $"{at} says '{text}', which the table {chat.LocalizationTable} doesn't have{NearMiss.Hint(text, texts)}";
                    // For a location, the attachment is the name of a story, so a missing one is
                    // reported as well.
                    if (entry is { Type: StoryChatEntryType.Location } && !stories.Contains(entry.Attachment))
                        yield return $"{at} invites to the story '{entry.Attachment}', which doesn't exist{NearMiss.Hint(entry.Attachment ?? "", stories)}";
                    // After the last entry, the chapter is over.
                    foreach (var jump in (entry.ChoicesJumpToEntry ?? []).Append(entry.JumpToEntry).Where(x => x < 0 || x > entries.Count))
                        yield return $"{at} jumps to entry {jump}, and there are {entries.Count}";
                    // Choices and jumps are matched by position, hence equal counts. An entry
                    // without a list of jumps passes.
                    if (entry.ChoicesJumpToEntry is { } jumps && jumps.Count != entry.Choices?.Count)
                        yield return $"{at} has {entry.Choices?.Count ?? 0} choices and {jumps.Count} places to jump to";
                }
            }
        }
    }

    /// <summary>Entry N of "By" belongs to text N. One that is missing would silence all neighbours.</summary>
    private static IEnumerable<string> FindInTalk(string content, HashSet<string> texts)
    {
        var talk = ContentFile.Read<Talk>(TalkFile, SpreadFile.Read(Path.Combine(content, TalkFile)));
        // "any" is accepted without being listed among the habits.
        HashSet<string> habits = ["any", .. talk.Habits.Keys];
        // Lines are named by their key, conversations by their Id; from here on both are checked
        // alike.
        foreach (var (name, part) in talk.Lines.Select(static x => (x.Key, x.Value)).Concat(talk.Talks.Select(static x => (x.Id!, x))))
        {
            foreach (var habit in part.By.Where(x => !habits.Contains(x)))
                yield return $"{name} is said by '{habit}', which is no habit{NearMiss.Hint(habit, habits)}";
            // Three entries in "By" need the texts name.0, name.1 and name.2.
            foreach (var text in part.By.Select((_, number) => $"{name}.{number}").Where(x => !texts.Contains(x)))
                yield return $"{name} has {part.By.Count} entries in \"By\", but the table {NeighbourLine.Table} has no text '{text}'";
            // With three entries, a text name.3 would have no speaker. Just this next number is
            // looked up.
            if (texts.Contains($"{name}.{part.By.Count}"))
                yield return $"nobody says '{name}.{part.By.Count}': \"By\" has no entry for it";
            // "Who" is a string with one character for each entry of "By"; it may be left out.
            if (part.Who is { } who && who.Length != part.By.Count)
                yield return $"\"Who\" and \"By\" of {name} differ in length";
        }
    }

    /// <summary>
    /// Of the habits, only the keys are used, so their values stay unparsed nodes.
    /// </summary>
    private sealed record Talk(Dictionary<string, JsonNode> Habits, Dictionary<string, Part> Lines, List<Part> Talks);

    /// <summary>A conversation, or what is said on one occasion.</summary>
    private sealed record Part(List<string> By, string? Id, string? Who);
}
