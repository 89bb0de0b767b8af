/*
 * Joins what the server tells of a group of episodes with the player's progress, which is kept in
 * dictionaries by group name.
 */
using Duskmere;

namespace Nightlore;

/// <summary>A group of episodes, with what the player knows of it.</summary>
public class EventFamilyDetails(EventFamilyClient client, Dictionary<string, HashSet<string>> unlocked, Dictionary<string, HashSet<string>> watched)
{
    public EventFamilyClient Client => client;
    /// <summary>
    /// EventsService replaces both dictionaries after an answer, so they can be set.
    /// </summary>
    public Dictionary<string, HashSet<string>> StoriesUnlocked { get; set; } = unlocked;
    public Dictionary<string, HashSet<string>> StoriesWatched { get; set; } = watched;
    public string Name => client.Name;
    public string TitleKey => Name + "Title";
    public List<EventClient> Events => client.Events ?? [];

    /// <summary>
    /// A group without any watched episode counts as unread, even if it has no episodes, for which
    /// TrueForAll alone would be true. With episodes A and B, {A} gives false and {A, B} true.
    /// </summary>
    public bool AllStoriesWatched() => StoriesWatched.GetValueOrDefault(Name) is { Count: > 0 } watched && Events.TrueForAll(x => watched.Contains(x.Name));

    public bool HasUnwatched() => !AllStoriesWatched();

    /// <summary>Something to read, now.</summary>
    public bool IsNewOrAvailable(long now) => HasUnwatched() && !client.IsInPreview(now);
}

/// <summary>A season of the main story.</summary>
public sealed class MainStoryEventFamilyDetails(EventFamilyClient client, Dictionary<string, HashSet<string>> unlocked, Dictionary<string, HashSet<string>> watched)
    : EventFamilyDetails(client, unlocked, watched);
