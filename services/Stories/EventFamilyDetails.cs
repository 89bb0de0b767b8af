using Brindle;
using Duskmere;

namespace Nightlore;

/// <summary>A group of episodes (a season, a past event or the running one), with what the player knows of it.</summary>
public class EventFamilyDetails(
    EventFamilyClient client, Dictionary<string, HashSet<string>>? unlocked, Dictionary<string, HashSet<string>>? watched) : ObservableModel
{
    public EventFamilyClient Client => client;

    /// <summary>Names of episodes, by family.</summary>
    public Dictionary<string, HashSet<string>> StoriesUnlocked { get; set; } = unlocked ?? [];
    public Dictionary<string, HashSet<string>> StoriesWatched { get; set; } = watched ?? [];

    /// <summary>Tells of an episode whether the player left it in the middle.</summary>
    public Predicate<string> IsBegun { get; set; } = static _ => false;

    /// <summary>The season before; it opens once the last episode of that one was read.</summary>
    public EventFamilyDetails? Former { get; init; }
    public bool FollowsUnread => Former is { Events: [.., var last] } && Former.SeenHere?.Contains(last.Name) != true;

    public string Name => client.Name;
    public string NameKey => Name;
    public string? ShowcaseTemplate => client.Template1;
    public string? Template2 => client.Template2;
    public List<EventClient> Events => client.Events ?? [];
    public int TotalEvents => Events.Count;
    public int WatchedCount => Events.Count(x => SeenHere?.Contains(x.Name) == true);
    public long Start => client.Start;
    public long SoftStart => client.SoftStart;
    public long SoftStop => client.SoftStop;
    public bool DisableComments => client.DisableComments;

    /// <summary>Whether it is an event of the past, which has a cover of its own.</summary>
    public bool IsArchived { get; init; }

    public string ArchiveImageAddress => "ARCH" + Name;
    public string ButtonImageAddress => "BTN" + Name;
    public string CoverAddress => IsArchived ? ArchiveImageAddress : ButtonImageAddress;
    public string FullImageAddress => "FS" + Name;
    public string MainKeyArtAddress => "MainKey" + Name;

    /// <summary>A week of the running event may have a picture of its own.</summary>
    public string KeyArtAddress => Template2 is { Length: > 0 } own ? own : MainKeyArtAddress;
    public string ShowCaseAddress => "NewsCard" + Name;
    public string TitleKey => Name + "Title";
    public string ShowCaseTitleKey => Name + "TitleShowcase";
    public string PreviewTitleKey => Name + "PreviewTitle";
    public string HeaderKey => Name + "Header";
    public string HeaderCountdownKey => Name + "HeaderCountdown";

    public bool IsPreview => client.IsInPreview(CommonUtils.UnixTimeSeconds());
    public bool Locked => OpenHere is not { Count: > 0 };
    public bool Unlocked => !Locked;
    public bool New => HasUnwatched();

    /// <summary>Something to read, now.</summary>
    public bool NewOrAvailable => HasUnwatched() && !IsPreview;

    private HashSet<string>? OpenHere => StoriesUnlocked.GetValueOrDefault(Name);
    private HashSet<string>? SeenHere => StoriesWatched.GetValueOrDefault(Name);

    public bool HasLockedStories() => !AllStoriesUnLocked();

    public bool AllStoriesUnLocked() => OpenHere is { Count: > 0 } open && Events.TrueForAll(x => open.Contains(x.Name));

    public bool AllStoriesWatched() => SeenHere is { Count: > 0 } seen && Events.TrueForAll(x => seen.Contains(x.Name));

    public bool HasUnwatched() => !AllStoriesWatched();

    public HashSet<int> RequiredConquestFloors() => [.. Events.Select(static x => x.RequiredConquestFloor)];
}

/// <summary>A season of the main story.</summary>
public sealed class MainStoryEventFamilyDetails(
    EventFamilyClient client, Dictionary<string, HashSet<string>>? unlocked, Dictionary<string, HashSet<string>>? watched)
    : EventFamilyDetails(client, unlocked, watched)
{
    public string ResumeKey => Name + "ResumeKey";
}
