using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>One episode as lists show it.</summary>
public sealed partial class EventDetails(EventClient client, EventFamilyDetails family, int number, bool isLocked, bool isWatched) : ObservableModel
{
    /// <summary>What the first reading pays; null until the server has sent it.</summary>
    [ObservableProperty] private PackagePayout? reward;

    public string Name => client.Name;
    public string NameKey => Name;
    public string ImageAddress => Name;

    /// <summary>Templates: the place with its people, and one face.</summary>
    public string SceneAddress => "Scene" + Name;
    public string FaceAddress => "Face" + Name;

    public string FamilyName => family.Name;
    public EventFamilyDetails EventFamilyDetails => family;

    /// <summary>The first is 1.</summary>
    public long EpisodeNumber => number;
    public long EpisodeCount => family.Events.Count;

    public bool IsLocked => isLocked;
    public bool IsWatched => isWatched;
    public bool New => !isWatched && !isLocked;
    public bool NewOrAvailable => !isWatched || isLocked;
    public bool IsOpen => !isLocked;
    public bool CanReadAgain => isWatched && !isLocked;

    /// <summary>It goes on where the player left it.</summary>
    public bool IsBegun => !isLocked && family.IsBegun(Name);

    /// <summary>A past event's, which stones open.</summary>
    public bool IsForSale => isLocked && client.StoneUnlockPrice > 0;

    /// <summary>Opens with points of the running event.</summary>
    public bool NeedsPoints => isLocked && client.RequiredPoints > 0;

    /// <summary>What comes before it was read.</summary>
    public bool IsNext { get; init; }

    /// <summary>Opens with a floor of the tower.</summary>
    public bool NeedsFloor => isLocked && IsNext && client.RequiredConquestFloor > 0;

    /// <summary>Opens when the one before it was read.</summary>
    public bool NeedsOthers => isLocked && !IsForSale && !NeedsPoints && !NeedsFloor;

    public string TitleKey => "Title" + Name;
    public string SubtitleKey => Name + "Subtitle";
    public string ResumeKey => Name + "Resume";
    public string LockedKey => number == 1 ? "StoryHubLockedSeason" : "StoryHubLocked";
    public string ReadKey => IsBegun ? "StoryLogRead" : isWatched ? "StoryHubAgain" : "StoryHubRead";
    public int RequiredPoints => client.RequiredPoints;
    public int RequiredConquestFloor => client.RequiredConquestFloor;
    public long RequiredConquestFloorPlusOne => (long)client.RequiredConquestFloor + 1;
    public long StoneUnlockPrice => client.StoneUnlockPrice;

    /// <summary>The name of the cell that shows it.</summary>
    public string? Template => client.Template;

    public string? Package => client.Package;

    /// <summary>Of a season or a past event.</summary>
    public static List<EventDetails> ToList(
        EventFamilyDetails? family, Dictionary<string, HashSet<string>>? watched, Dictionary<string, HashSet<string>>? unlocked) =>
        family is null ? [] : ToList(family, watched?.GetValueOrDefault(family.Name) ?? [], unlocked?.GetValueOrDefault(family.Name) ?? []);

    /// <summary>Of the running event. What was read stays open when the event begins again without points.</summary>
    public static List<EventDetails> ToList(ActiveEventFamilyDetails? family, Dictionary<string, HashSet<string>>? watched)
    {
        if (family is null)
            return [];
        var read = watched?.GetValueOrDefault(family.Name) ?? [];
        return ToList(family, read, [.. read, .. family.Events.Where(x => x.RequiredPoints <= family.CurrentPoints).Select(static x => x.Name)]);
    }

    public static List<EventDetails> ToList(EventFamilyDetails family, HashSet<string> watched, HashSet<string> unlocked) =>
        [.. family.Events.Select((x, i) => new EventDetails(x, family, i + 1, !unlocked.Contains(x.Name),
            watched.Contains(x.Name)) { IsNext = i == 0 ? !family.FollowsUnread : watched.Contains(family.Events[i - 1].Name) })];
}
